import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleAccount, sampleChat, sampleMember, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { FirstRunWelcome } from './first-run-welcome.tsx'
import { FriendsHome } from './friends-home.tsx'
import { FriendsPane } from './friends-pane.tsx'
import * as homeExamples from './home.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const names = () =>
  Array.from(document.querySelectorAll('[role=listitem] button'), button => button.getAttribute('aria-label'))

test('everybody can use them', () => checkExamples(homeExamples))

test('friends are listed by who is there, and can be written to', async () => {
  const { friends } = homeExamples
  const onMessage = vi.fn()
  const pane = (shown: typeof friends) => (
    <div style={{ display: 'flex', height: 400 }}>
      <FriendsPane friends={shown} onMessage={onMessage} />
    </div>
  )
  const { rerender } = render(pane(friends))
  expect(names()).toEqual(['Message Mara Lindqvist', 'Message Tom Okafor'])
  await userEvent.click(page.getByRole('tab', { name: 'All' }))
  await userEvent.click(page.getByRole('button', { name: 'Message Jonas Weber' }))
  await expect.poll(() => onMessage.mock.calls).toEqual([['Jonas Weber']])

  await userEvent.click(page.getByRole('tab', { name: 'Online' }))
  rerender(pane(friends.slice(2)))
  await expect.element(page.getByText("Nobody's online right now")).toBeVisible()
  rerender(pane([]))
  await expect.element(page.getByText('No messages yet')).toBeVisible()
  expect(page.getByRole('tab').query()).toBeNull()
})

test.each([
  { answer: () => ({ online: [{ userId: 'ana', idle: false }] }), there: ['dan', 'ana'] },
  {
    answer: () => {
      throw new RpcError('FAILED', 'No answer', 500)
    },
    there: ['dan', 'ana', 'bo'],
  },
])('online is who is in one of the servers, as far as that is known: $there', async ({ answer, there }) => {
  const backend = fakeBackend({
    'directChat.mine': () => ({ items: [sampleChat('d1', ['me', 'dan'])] }),
    'server.mine': () => ({ items: [sampleServer('s1')] }),
    'member.list': () => ({ items: [sampleMember('ana'), sampleMember('bo')] }),
    'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id)),
    'presence.snapshot': input => ({ ...input, typing: [], cursors: [], anchors: [], ...answer() }),
  })
  renderWith(backend, <FriendsHome onMessage={vi.fn()} />, 'me')
  await expect.poll(names).toEqual(there.map(id => `Message ${id}`))
})

test('an error goes when the invite is changed, and comes back with the next try', async () => {
  const welcome = (error?: string) => <FirstRunWelcome name="Mara" error={error} onStart={vi.fn()} onJoin={vi.fn()} />
  const { rerender } = render(welcome('No invite with this code'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('No invite with this code')
  await userEvent.fill(page.getByRole('textbox'), 'abc123')
  expect(page.getByRole('alert').query()).toBeNull()
  rerender(welcome())
  rerender(welcome('No invite with this code'))
  await expect.element(page.getByRole('alert')).toBeVisible()
})

test('a newcomer reads the whole welcome in the narrowest window', () => {
  render(
    <div style={{ display: 'flex', flexDirection: 'column', width: 414 }}>
      <FirstRunWelcome name="Mara" onStart={vi.fn()} onJoin={vi.fn()} />
    </div>,
  )
  const { right } = page.getByRole('textbox').element().getBoundingClientRect()
  expect(right).toBeLessThan(414)
})

test('a pasted invite joins at once, unless a join is under way or it is none', async () => {
  const onJoin = vi.fn()
  const { rerender } = render(<FirstRunWelcome name="Mara" onStart={vi.fn()} onJoin={onJoin} />)
  const field = page.getByRole('textbox')
  const paste = (text: string) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text', text)
    field.element().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  }
  await userEvent.fill(field, 'hello')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('status')).toHaveTextContent("That doesn't look like an invite link or code.")
  paste('https://harborloom.example/i/abc123')
  rerender(<FirstRunWelcome name="Mara" busy="join" onStart={vi.fn()} onJoin={onJoin} />)
  paste('https://harborloom.example/i/def456')
  expect(onJoin.mock.calls).toEqual([['abc123']])
})
