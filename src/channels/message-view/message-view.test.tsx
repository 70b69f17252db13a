import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { getDraft } from '#src/host/drafts/drafts.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { dropText, findTexts } from '#src/host/drafts/text-records.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MembersContext } from '#src/people/looks/member-look.ts'
import * as viewExamples from './message-view.examples.tsx'
import { MessageView } from './message-view.tsx'
import type { MessageViewProps } from './message-view-props.ts'

const rows = (from: number, to: number): RowMessage[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({
    id: `m${from + index}`,
    author: { name: 'Ana' },
    authorId: 'ana',
    at: (from + index) * 60_000,
    text: `Message ${from + index}`,
  }))

function show(first: Partial<MessageViewProps>) {
  const view = (props: Partial<MessageViewProps>) => (
    <div style={{ display: 'flex', height: 600, width: 500 }}>
      <MessageView channelId="c1" name="general" messages={[]} {...props} />
    </div>
  )
  const { host, rerender } = render(view(first))
  const log = host.querySelector('[role=log]')
  return {
    host,
    show: (props: Partial<MessageViewProps>) => rerender(view(props)),
    row: (id: string) => host.querySelector(`#message-${id}`),
    /** Presses one of the actions that lie over a message. Where the pointer was before, another's may be awake too. */
    async act(id: string, name: RegExp) {
      const row = page.elementLocator(host.querySelector(`#message-${id}`) ?? host)
      await userEvent.hover(row)
      await userEvent.click(row.getByRole('button', { name }))
    },
    /** Where the row is between the top and the bottom of the list. */
    placeOf(id: string) {
      const [row, list] = [host.querySelector(`#message-${id}`), log].map(element => element?.getBoundingClientRect())
      return row && list ? (row.top - list.top) / list.height : undefined
    },
  }
}

test('everybody can use it in each of its states', () => checkExamples(viewExamples))

test('whoever leaves older messages in the middle of a text goes on writing it', async () => {
  show({ messages: rows(1, 3), latest: false, onJumpToPresent: () => {} })
  const field = page.getByRole('textbox', { name: 'Message #general' })
  await userEvent.click(field)
  await userEvent.click(page.getByRole('status').getByRole('button', { name: 'Jump to present' }))
  await expect.element(field).toHaveFocus()
})

test('whoever reacts to a message goes on writing below', async () => {
  const onReact = vi.fn(() => Promise.resolve())
  const reactions = [{ emoji: '🎉', count: 1, mine: false, names: ['Ana'] }]
  show({ channelId: 'reacting', messages: rows(1, 1).map(row => ({ ...row, reactions })), onReact })
  const field = page.getByRole('textbox', { name: 'Message #general' })
  await userEvent.type(field, 'Thanks')
  await userEvent.click(page.getByRole('button', { name: '🎉 1: Ana' }))
  await userEvent.keyboard(' a lot')
  await userEvent.click(page.getByText('Message 1'))
  await userEvent.keyboard('!')
  await expect.element(field).toHaveTextContent('Thanks a lot!')
  expect(onReact).toHaveBeenCalledOnce()
})

test('who types has the face that they show everywhere', async () => {
  render(
    <MembersContext value={[{ id: 'u1', name: 'mara', display: 'Ana Lindqvist' }]}>
      <MessageView
        channelId="c1"
        name="general"
        messages={[]}
        mentionables={[{ id: 'u1', name: 'mara', initials: 'M' }]}
        typing={['Ana Lindqvist']}
      />
    </MembersContext>,
  )
  const line = page.getByRole('status').filter({ hasText: 'is typing' })
  await expect.element(line).toHaveTextContent('AAna Lindqvist is typing') // with her initial before it
})

test('the last own words are edited by a key, and whoever deletes them can write on', async () => {
  const onDelete = vi.fn()
  const [own, joined, failed] = rows(1, 3).map(message => ({ ...message, mine: true }))
  const messages = [own, { ...joined, joined: true }, { ...failed, outgoing: 'failed' }] as RowMessage[]
  const view = show({ messages, onDelete })
  const composer = page.getByRole('textbox', { name: 'Message #general' })
  await userEvent.click(composer)
  await userEvent.keyboard('{ArrowUp}')
  await expect.element(page.getByRole('textbox', { name: 'Edit message' })).toHaveValue('Message 1')
  await userEvent.keyboard('{Escape}')

  await view.act('m1', /^More/)
  await userEvent.click(page.getByRole('menuitem', { name: 'Delete' }))
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }))
  expect(onDelete).toHaveBeenCalledWith('m1')
  view.show({ messages: [] })
  await expect.element(composer).toHaveFocus()
})

test('what one was writing into a message that is deleted elsewhere isn’t lost, nor does it go anywhere else', async () => {
  const [own] = rows(1, 1).map(message => ({ ...message, mine: true }))
  const view = show({ messages: own ? [own] : [] })
  await userEvent.click(page.getByRole('textbox', { name: 'Message #general' }))
  await userEvent.keyboard('{ArrowUp}')
  await expect.element(page.getByRole('textbox', { name: 'Edit message' })).toHaveFocus()
  await userEvent.keyboard(' for us two')
  view.show({ messages: [] })
  const [lost] = findTexts(isLost)
  expect([lost?.text, getDraft('c1')]).toEqual(['Message 1 for us two', ''])
  if (lost) dropText(lost.id)
})

test('messages of another place get what can be done there', async () => {
  const view = show({ channelId: 'dm:1', messages: rows(1, 2) })
  view.show({ channelId: 'c1', messages: rows(3, 4), moderate: () => true, onDelete: vi.fn() })
  await expect.poll(() => view.row('m3')).toBeTruthy()
  await view.act('m3', /^More/)
  await expect.element(page.getByRole('menuitem', { name: 'Delete' })).toBeVisible()
})

test('what the room asks for comes to the middle, once for each request', async () => {
  const messages = rows(1, 200)
  const view = show({ messages })
  const focus = { id: 'm50', n: 1 }
  view.show({ messages, focus })
  // At once, without another part of the history in between.
  expect(view.placeOf('m50')).toBeGreaterThan(0.2)
  expect(view.placeOf('m50')).toBeLessThan(0.7)
  await expect.poll(() => document.activeElement?.ariaLabel).toBe('Ana: Message 50')
  view.host.querySelector<HTMLButtonElement>('button[data-shown]')?.click()
  await expect.poll(() => view.row('m200')).not.toBeNull()
  view.show({ messages: [...messages], focus })
  expect(view.row('m50')).toBeNull()
  view.show({ messages, focus: { id: 'm50', n: 2 } })
  expect(view.row('m50')).not.toBeNull()
})

test('who comes back to a place after a jump there is at its end', async () => {
  const messages = rows(1, 100)
  const view = show({ messages, focus: { id: 'm50', n: 1 } })
  await expect.poll(() => view.row('m50')).toBeTruthy()
  view.show({ channelId: 'c2', messages: rows(201, 300) })
  await expect.poll(() => view.row('m300')).toBeTruthy()
  view.show({ messages })
  await expect.poll(() => view.row('m100')).toBeTruthy()
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(view.placeOf('m100')).toBeLessThan(1)
  expect(view.row('m50')).toBeNull()
})

test('older messages are asked for before their end shows, and the beginning is said when it is there', async () => {
  const onLoadOlder = vi.fn()
  const view = show({ messages: rows(100, 115), done: false, onLoadOlder })
  await expect.poll(() => onLoadOlder.mock.calls.length).toBeGreaterThan(0)
  expect(view.host.textContent).not.toContain('Welcome')
  view.show({ messages: rows(1, 4) })
  expect(view.host.querySelector('h2 + p, p')?.textContent).toBeDefined()
  expect(view.host.textContent).toContain('This is the start of the channel.')
})

test('an answer waits for its message, until that is deleted', async () => {
  const messages = rows(1, 5).map(message => ({ ...message, mine: true }))
  const view = show({ messages, onDelete: () => {} })
  const bar = page.getByText('Replying to')
  await view.act('m3', /^Reply/)
  await expect.element(bar).toBeVisible()
  // Another part of the history says nothing about it.
  view.show({ messages: rows(20, 22), latest: false, done: false })
  await expect.element(bar).toBeVisible()
  view.show({ messages: messages.toSpliced(2, 1) })
  await expect.element(bar).not.toBeInTheDocument()
})

test('the way to an answered message leads on, or says that it is further up', async () => {
  const onOpenMessage = vi.fn()
  const answer = (id: string, at?: number) => ({ id, author: 'Bo', text: `About ${id}`, files: 0, at })
  const [first, second] = rows(1, 2)
  if (!first || !second) return
  const messages = [
    { ...first, replyTo: answer('far', 5) },
    { ...second, replyTo: answer('lost') },
  ]
  show({ messages, onOpenMessage })
  await userEvent.click(page.getByText('About far'))
  expect(onOpenMessage).toHaveBeenCalledWith('far', 5)
  await userEvent.click(page.getByText('About lost'))
  expect(defaultToaster.toasts()[0]?.title).toBe('That message is further up. Scroll up to load it.')
})
