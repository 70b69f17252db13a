import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { setBackendBase } from '#src/backend/backend-address.ts'
import { render } from '#src/lib/testing/render.tsx'
import { customEmojiContext } from '../emoji/custom-emoji-context.ts'
import { AppNavigateContext } from './app-navigate-context.ts'
import { mentionPatternContext } from './mention-pattern-context.ts'
import { MessageMarkdown } from './message-markdown.tsx'
import * as messageTextExamples from './message-text.examples.tsx'
import { MessageText } from './message-text.tsx'
import { ProfileCardProvider } from './profile-card.tsx'
import type { Reference } from './reference.ts'
import { ReferenceContext } from './reference-context.ts'

test('everybody can use it in each of its states', () => checkExamples(messageTextExamples))

const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='

const htmlOf = (element: Element | null) =>
  element?.innerHTML.replace(/ (class|style|node)="[^"]*"/g, '').replace(/<p data-subtext="">/g, '<p subtext>')
const show = (text: string) => {
  const { host } = render(<MessageMarkdown text={text} />)
  return htmlOf(host.querySelector('[data-message-box]'))
}

test.each([
  ['**a** `b`\nc', '<p><strong>a</strong> <code>b</code><br>\nc</p>'],
  ['a\nb  c \n d\n\n  e!\n \n\nf', '<p>a<br>\nb  c<br>\nd</p><p>e!</p><p>f</p>'],
  ['So: 1. is - not = a list #1 > 2 & more. 5', '<p>So: 1. is - not = a list #1 &gt; 2 &amp; more. 5</p>'],
  ['a\n-# b', '<p>a</p>\n<p subtext>b</p>'],
  ['a\t\tb\nc', '<p>a<span data-tab="">\t\t</span>b<br>\nc</p>'],
  [
    'a\n\tb\n- c\n\t- d',
    '<p>a<br>\n<span data-tab="">\t</span>b</p>\n<ul>\n<li>c\n<ul>\n<li>d</li>\n</ul>\n</li>\n</ul>',
  ],
  [
    '<img src=x onerror=alert(1)><b data-emoji>x</b>',
    '<p>&lt;img src=x onerror=alert(1)&gt;&lt;b data-emoji&gt;x&lt;/b&gt;</p>',
  ],
  ['[x](javascript:alert(1))', '<p><a target="_blank" rel="noreferrer">x</a></p>'],
  ['https://x.y', '<p><a href="https://x.y" target="_blank" rel="noreferrer">https://x.y</a></p>'],
  ['![cat](https://x.y/a.png)', '<p><a href="https://x.y/a.png" target="_blank" rel="noreferrer">cat</a></p>'],
])('%s', (text, html) => expect(show(text)).toBe(html))

test("shows pictures that were uploaded here, from the page's or the backend's address", () => {
  setBackendBase('https://backend.example')
  const { host } = render(
    <MessageMarkdown text="![a](/api/uploads/k%2F1) ![b](https://backend.example/api/uploads/2) ![c](/api/uploads/../x)" />,
  )
  expect(Array.from(host.querySelectorAll('img'), image => image.src)).toEqual([
    'https://backend.example/api/uploads/k%2F1',
    'https://backend.example/api/uploads/2',
  ])
  setBackendBase('')
})

test('hides a spoiler until somebody asks for it', async () => {
  render(<MessageMarkdown text="a ||secret https://x.y|| b" />)
  const spoiler = page.getByRole('button', { name: 'Spoiler, click to show' })
  await expect.element(page.getByText('secret')).not.toBeVisible()
  spoiler.element().focus()
  await userEvent.keyboard(' ')
  await expect.element(page.getByText('secret')).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'https://x.y' })).toHaveAttribute('href', 'https://x.y')
  await new Promise(requestAnimationFrame) // what can't have the focus any more loses it with a frame
  await expect.element(page.getByText('secret')).toHaveFocus()
})

test('names what is referred to as it is called now, and opens it', async () => {
  const open = vi.fn<(reference: Reference) => void>()
  const resolve = ({ id }: Reference) => (id === 'c1' ? { label: 'plans' } : { label: 'old', missing: true })
  render(
    <ReferenceContext value={{ open, resolve }}>
      <MessageMarkdown text="See [#general](channel:c1) and [#gone](channel:c2), not [Eve](robot:1)" />
    </ReferenceContext>,
  )
  await userEvent.click(page.getByRole('button', { name: 'plans' }))
  expect(open).toHaveBeenCalledWith({ kind: 'channel', id: 'c1', label: 'general' })
  await expect.element(page.getByText('old')).toBeVisible()
  expect(page.getByRole('button').elements()).toHaveLength(1)
})

test('follows links into the application in place', async () => {
  const navigate = vi.fn<(path: string) => void>()
  render(
    <AppNavigateContext value={navigate}>
      <MessageMarkdown text="[the plan](quorvex://channels/s1/c1?thread=t1)" />
    </AppNavigateContext>,
  )
  await userEvent.click(page.getByRole('link', { name: 'the plan' }))
  expect(navigate).toHaveBeenCalledWith('/channels/s1/c1?thread=t1')
})

test('leads from a footnote’s number to its own note, and back', async () => {
  const text = 'A[^1]\n\n[^1]: Note'
  const { host } = render([text, text].map((each, index) => <MessageMarkdown key={index} text={each} />))
  const [, number] = host.querySelectorAll<HTMLElement>('sup a')
  const [, back] = host.querySelectorAll<HTMLElement>('li a')
  number?.click()
  expect(document.activeElement).toBe(back)
  back?.click()
  expect([document.activeElement, location.hash]).toEqual([number, ''])
})

test('opens the card of somebody who is mentioned', async () => {
  render(
    <mentionPatternContext.Provider value={/@(?:Ann Lee|Bo|here)/giu}>
      <ProfileCardProvider card={name => name === 'Ann Lee' && <b>{name}’s card</b>}>
        <MessageText text="@Ann Lee and @Bo, not [@Ann Lee](https://x.y) or @Cy" />
      </ProfileCardProvider>
    </mentionPatternContext.Provider>,
  )
  const mention = page.getByRole('link', { name: '@Ann Lee' }).first()
  await expect.element(mention).toHaveAttribute('href', '#@Ann%20Lee')
  expect(page.getByRole('link').elements()).toHaveLength(2)
  await userEvent.click(mention)
  await expect.element(page.getByText('Ann Lee’s card')).toBeVisible()
})

test('draws a text of nothing but emoji large', () => {
  const entries = [{ id: '1', name: 'cat', url: PICTURE, former: ['kitty'] }]
  const isLarge = (text: string) => {
    const { host } = render(
      <customEmojiContext.Provider value={entries}>
        <MessageMarkdown text={text} />
      </customEmojiContext.Provider>,
    )
    return parseFloat(getComputedStyle(host.firstElementChild ?? host).fontSize) > 30
  }
  expect(isLarge(`:cat: :kitty:${'👩‍💻'.repeat(25)}`)).toBe(true)
  expect(page.getByAltText(':kitty:').element()).toHaveAttribute('data-big')
  expect(isLarge('👍'.repeat(28))).toBe(false)
  expect(isLarge(':dog:')).toBe(false)
  expect(isLarge('12')).toBe(false)
})

test('colours code when its language has arrived', async () => {
  const { host } = render(<MessageMarkdown text={'```ts\nlet a = 1\n```'} />)
  expect(host.querySelector('pre')?.textContent).toContain('let a = 1')
  await expect.element(page.getByRole('button', { name: 'Copy ts code' })).toBeVisible()
  await expect.poll(() => host.querySelector('.mw-code-keyword')?.textContent).toBe('let')
})

test('names code as its first line does', async () => {
  render(<MessageMarkdown text={'```~/3~5.conf\nport=1\n```'} />)
  await expect.element(page.getByRole('button', { name: 'Copy ~/3~5.conf code' })).toBeVisible()
})

test('shows a text that is too deep as it was written', () => {
  const text = `${'>'.repeat(33)} deep\n  **x**`
  const { host, rerender } = render(<MessageMarkdown text={text} edited />)
  expect(host.textContent).toBe(`${text} (edited)`)
  rerender(<MessageMarkdown text="**x**" />)
  expect(host.querySelector('strong')?.textContent).toBe('x')
})

test('keeps the words that are there while more are written', async () => {
  const { host, rerender } = render(<MessageMarkdown text="One **tw" caret />)
  expect(host.querySelector('strong')?.textContent).toBe('tw')
  const first = host.querySelector('p')
  await expect.poll(() => first?.textContent).toBe('One tw')
  rerender(<MessageMarkdown text="One **two** three" caret />)
  rerender(<MessageMarkdown text="One **two** three." />)
  expect(host.querySelector('p')).toBe(first)
  expect(first?.textContent).toBe('One two three.')
})
