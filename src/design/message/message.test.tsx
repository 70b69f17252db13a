import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Avatar } from '../avatar/avatar.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwMessageAccentText } from './accent-text.tsx'
import * as statusExamples from './conversation-status.examples.tsx'
import { MwMessageJumpToPresent } from './jump-to-present.tsx'
import * as messageExamples from './message.examples.tsx'
import { Message, MwMessageAside, MwMessageBody, MwMessageContent, MwMessageHeader, MwMessageTime } from './message.tsx'
import { MwMessageAddReactionButton, MwMessageReactions } from './reactions.tsx'
import { MwMessageTyping, MwMessageTypingAvatars } from './typing.tsx'

test.each(Object.entries({ messageExamples, statusExamples }))('everybody can use the %s', (_, examples) =>
  checkExamples(examples),
)

const styleOf = (element: Element | null | undefined) => getComputedStyle(element ?? document.body)
const boxOf = (element: Element | null | undefined) => element?.getBoundingClientRect() ?? new DOMRect()

test.each([
  { variant: undefined, written: null, pulledUp: '-4px', align: 'normal' },
  { variant: 'labeled', written: 'labeled', pulledUp: '0px', align: 'normal' },
  { variant: 'own', written: 'own', pulledUp: '0px', align: 'end' },
] as const)('a row of variant $variant', ({ variant, written, pulledUp, align }) => {
  const { host } = render(
    <Message variant={variant} continuation>
      <MwMessageBody>
        <MwMessageContent>Thanks!</MwMessageContent>
      </MwMessageBody>
    </Message>,
  )
  const row = host.querySelector('article')
  expect(row?.getAttribute('data-variant')).toBe(written)
  expect(styleOf(row).marginBlockStart).toBe(pulledUp)
  expect(styleOf(row?.lastElementChild).alignItems).toBe(align)
})

test('what stands beside the text appears while the row has the attention', async () => {
  const { host } = render(
    <Message>
      <MwMessageTime>09:41</MwMessageTime>
      <MwMessageBody>
        <MwMessageHeader>
          <MwMessageTime>09:40</MwMessageTime>
        </MwMessageHeader>
        <MwMessageReactions>
          <MwMessageAddReactionButton data-open="" />
          <MwMessageAddReactionButton />
        </MwMessageReactions>
      </MwMessageBody>
    </Message>,
  )
  const parts = Array.from(host.querySelectorAll('time, button'))
  const opacities = () => parts.map(part => styleOf(part).opacity)
  await userEvent.unhover(host)
  await expect.poll(opacities).toEqual(['0', '1', '1', '0'])
  await userEvent.hover(page.getByRole('article'))
  await expect.poll(opacities).toEqual(['1', '1', '1', '1'])
})

test('in a narrow row the picture stands in the first line', () => {
  const row = (
    <Message>
      <MwMessageAside>
        <Avatar />
      </MwMessageAside>
      <MwMessageBody>
        <MwMessageHeader>
          <b>Mara</b>
        </MwMessageHeader>
        <p>Thanks!</p>
      </MwMessageBody>
    </Message>
  )
  const { host } = render(
    <>
      <div style={{ width: 513 }}>{row}</div>
      <div style={{ width: 512 }}>{row}</div>
    </>,
  )
  const seen = Array.from(host.querySelectorAll('article'), article => {
    const start = boxOf(article).left
    const avatar = boxOf(article.querySelector('[data-slot="avatar"]'))
    const [name, text] = ['b', 'p'].map(part => boxOf(article.querySelector(part)).left - start)
    return { avatar: avatar.width, name, text }
  })
  expect(seen).toEqual([
    { avatar: 40, name: 72, text: 72 },
    { avatar: 24, name: 48, text: 16 },
  ])
})

test('a reference to what is gone cannot be pressed', async () => {
  const onClick = vi.fn()
  render(
    <>
      <MwMessageAccentText missing onClick={onClick}>
        @deleted
      </MwMessageAccentText>
      <MwMessageAccentText onClick={onClick}>@mara</MwMessageAccentText>
    </>,
  )
  await userEvent.click(page.getByText('@deleted'))
  expect(onClick).not.toHaveBeenCalled()
  await userEvent.click(page.getByRole('button', { name: '@mara' }))
  expect(onClick).toHaveBeenCalledOnce()
})

test('nothing reaches the way to the present while it is hidden', async () => {
  const { host, rerender } = render(<MwMessageJumpToPresent shown={false} />)
  const button = host.querySelector('button')
  await userEvent.keyboard('{Tab}')
  expect([button?.inert, button?.hasAttribute('data-shown'), document.activeElement]).toEqual([
    true,
    false,
    document.body,
  ])
  rerender(<MwMessageJumpToPresent />)
  await expect.element(page.getByRole('button', { name: 'Jump to present' })).toBeVisible()
})

test('dots move while somebody types, unless their pictures do', () => {
  const { host } = render(
    <>
      <MwMessageTyping />
      <MwMessageTyping>Mara is typing…</MwMessageTyping>
      <MwMessageTyping>
        <MwMessageTypingAvatars />
        Mara is typing…
      </MwMessageTyping>
    </>,
  )
  const [none, dots, pictures] = host.querySelectorAll('[role="status"]')
  expect(none?.childNodes.length).toBe(0)
  expect([dots, pictures].map(line => styleOf(line?.firstElementChild).display)).toEqual(['inline-flex', 'none'])
})
