import '#design/sheets.css'
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { editPlace, getDraft } from '#src/host/drafts/drafts.ts'
import { render } from '#src/lib/testing/render.tsx'
import { SwipeReplyRoot } from '../composer/swipe-reply-row.tsx'
import { MessageActionBar } from '../message-parts/message-action-bar.tsx'
import { ChatMessageRow } from './chat-message.tsx'
import { createGifPlays } from './gif-plays.ts'
import { createMentionFlash } from './mention-flash.ts'
import * as rowExamples from './message-row.examples.tsx'
import { MessageRow } from './message-row.tsx'
import { AuthorCardContext } from './row-contexts.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

const { actions, Conversation, rowMessage } = rowExamples
const author = { name: 'Ada Novak', initials: 'AN' }

function show(message: Partial<RowMessage>, can: Partial<RowActions> = {}) {
  const act = { current: { ...actions, ...can } }
  return render(
    <Conversation>
      <MessageRow m={rowMessage('m1', { author, text: 'Hello', ...message })} act={act} />
    </Conversation>,
  )
}

test('everybody can use a conversation', () => checkExamples(rowExamples))

test('a message on its way looks so only when it takes long, and can’t be acted on', async () => {
  const { host } = show({ mine: true, outgoing: 'sending', at: Date.now() - 4600 })
  const row = host.querySelector('#message-m1')
  const opacity = () => getComputedStyle(row ?? host).opacity
  expect(opacity()).toBe('1')
  expect(page.getByRole('toolbar').query()).toBeNull()
  await expect.poll(opacity, { timeout: 3000 }).toBe('0.6')
})

test('the actions are there while somebody is near, by the keyboard too', async () => {
  const reply = vi.fn()
  const { host } = show({}, { reply })
  const button = page.getByRole('button', { name: /^Reply: Ada Novak’s message at \d+:\d+ [AP]M$/ })
  expect(button.query()).toBeNull()
  await userEvent.hover(host.querySelector('#message-m1') ?? host)
  await expect.element(button).toBeVisible()
  await userEvent.unhover(host)
  await expect.element(button).not.toBeInTheDocument()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button', { name: /^More/ })).toHaveFocus()
  await userEvent.click(page.getByRole('button', { name: /^Reply/ }))
  expect(reply).toHaveBeenCalledOnce()
})

test('the actions go with the pointer, also when what was pressed is gone', async () => {
  const { host, rerender } = render(
    <ChatMessageRow>
      <button style={{ display: 'block' }}>Mine</button>
      <MessageActionBar onReply={() => {}} more={[]} />
    </ChatMessageRow>,
  )
  await userEvent.click(page.getByText('Mine'))
  rerender(
    <ChatMessageRow>
      <MessageActionBar onReply={() => {}} more={[]} />
    </ChatMessageRow>,
  )
  await userEvent.unhover(host)
  await expect.element(page.getByRole('button', { name: 'Reply' })).not.toBeInTheDocument()
})

test('the actions go with the pointer, also once their menu has given the focus back', async () => {
  const { host } = show({})
  const bar = page.getByRole('toolbar').element()
  await userEvent.hover(host.querySelector('#message-m1') ?? host)
  await userEvent.click(page.getByRole('button', { name: /^More/ }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Reply' }))
  await expect.element(page.getByRole('button', { name: /^More/ })).toHaveFocus()
  await userEvent.unhover(bar)
  await expect.poll(() => getComputedStyle(bar).opacity).toBe('0')
})

test('the menu takes no keys while a thread is being made', async () => {
  const onThread = (): unknown => new Promise(() => {})
  const { host } = show({}, { onThread })
  await userEvent.hover(host.querySelector('#message-m1') ?? host)
  await userEvent.click(page.getByRole('button', { name: /^More/ }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Create thread' }))
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
})

type EditedProps = {
  readonly can: Partial<RowActions>
  readonly files?: RowMessage['files']
  readonly text?: string
}

function Edited({ can, files, text = 'Hello' }: EditedProps) {
  const [editing, setEditing] = useState<string | undefined>('m1')
  const [act] = useState(() => ({ current: { ...actions, setEditing, ...can } }))
  const m = rowMessage('m1', { author, text, mine: true, files })
  return <MessageRow m={m} editing={editing === 'm1'} act={act} />
}
const edit = (row: ReactNode) => render(<Conversation>{row}</Conversation>)
const box = page.getByRole('textbox', { name: 'Edit message' })

test('an edit that fails stays open with its text', async () => {
  const onEdit = vi.fn<(id: string, text: string) => Promise<void>>().mockRejectedValueOnce(new Error('Too late'))
  render(<input aria-label="Reply" />)
  const composer = { current: { focus: () => (page.getByLabelText('Reply').element() as HTMLElement).focus() } }
  edit(<Edited can={{ onEdit, composer }} />)
  await userEvent.click(box)
  await userEvent.keyboard(' you{Enter}')
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Too late')
  await expect.element(box).toHaveValue('Hello you')
  await expect.element(box).toHaveFocus()
  await userEvent.keyboard(' {Enter}')
  await expect.element(box).not.toBeInTheDocument()
  expect(getDraft(editPlace(actions.channelId ?? '', 'm1'))).toBe('')
  expect(onEdit.mock.calls).toEqual([
    ['m1', 'Hello you'],
    ['m1', 'Hello you'],
  ])
})

test('whoever changes a message again, once its new text is there, isn’t put out by the late answer', async () => {
  const saved = Promise.withResolvers<void>()
  const onEdit = vi.fn<(id: string, text: string) => Promise<void>>().mockReturnValueOnce(saved.promise)
  const composer = { current: { focus: () => (document.activeElement as HTMLElement).blur() } }
  const can = { onEdit, composer }
  const { rerender } = edit(<Edited can={can} />)
  await userEvent.click(box)
  await userEvent.keyboard(' you{Enter}')
  await expect.element(box).toBeDisabled()
  rerender(
    <Conversation>
      <Edited can={can} text="Hello you" />
    </Conversation>,
  )
  await userEvent.click(box)
  await userEvent.keyboard(' all')
  saved.resolve()
  await saved.promise
  await userEvent.keyboard('{Enter}')
  await expect.element(box).not.toBeInTheDocument()
  expect(onEdit).toHaveBeenLastCalledWith('m1', 'Hello you all')
})

test('an edit that fails gets the focus back, also where no draft is kept', async () => {
  const onEdit = () => Promise.reject(new Error('Too late'))
  const composer = { current: { focus: () => (document.activeElement as HTMLElement).blur() } }
  edit(<Edited can={{ onEdit, composer, channelId: undefined }} />)
  await expect.element(box).toHaveFocus()
  await userEvent.keyboard(' you{Enter}')
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Too late')
  await expect.element(box).toHaveFocus()
})

test('an edit outlives its row, which is gone while it is scrolled away, and takes no focus from who has gone on', async () => {
  const first = edit(<Edited can={{}} />)
  await userEvent.click(box)
  await userEvent.keyboard(' you')
  first.unmount()
  render(<input aria-label="Reply" />)
  await userEvent.click(page.getByLabelText('Reply'))
  edit(<Edited can={{}} />)
  await expect.element(box).toHaveValue('Hello you')
  await expect.element(box).not.toHaveFocus()
  await userEvent.click(box)
  await userEvent.keyboard('{Escape}')
})

test('a late answer takes the focus from nobody, and another device’s text isn’t replaced without a word', async () => {
  const answer = Promise.withResolvers<void>()
  const onEdit = vi.fn(() => answer.promise)
  const row = (text: string) => (
    <Conversation>
      <input aria-label="Reply" />
      <Edited can={{ onEdit }} text={text} />
    </Conversation>
  )
  const { rerender } = render(row('At 9'))
  await userEvent.click(box)
  await userEvent.keyboard(' sharp')
  rerender(row('At 10'))
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('At 10')
  expect(onEdit).not.toHaveBeenCalled()
  await userEvent.click(page.getByRole('button', { name: 'Save mine' }))
  expect(onEdit.mock.calls).toEqual([['m1', 'At 9 sharp']])
  await userEvent.click(page.getByLabelText('Reply'))
  answer.reject(new Error('No'))
  await expect.element(box).toBeEnabled()
  await expect.element(page.getByLabelText('Reply')).toHaveFocus()
  await userEvent.click(box)
  await userEvent.keyboard('{Escape}')
})

test.each([
  ['a message that is emptied is deleted', undefined, 1],
  ['but not one with files', [{ url: '/a', name: 'a.zip', type: '' }], 0],
])('%s', async (_, files, times) => {
  const askDelete = vi.fn()
  edit(<Edited can={{ askDelete }} files={files} />)
  await userEvent.fill(box, ' ')
  await userEvent.keyboard('{Enter}')
  await expect.element(box).not.toBeInTheDocument()
  expect(askDelete).toHaveBeenCalledTimes(times)
})

test('a row is drawn again only when its message says something else', () => {
  const drawn = vi.fn(() => null)
  const act = { current: actions }
  const thread = { id: 't', name: 'Checks', count: 1, unread: false, archived: false }
  const row = (unread: boolean) => (
    <AuthorCardContext value={drawn}>
      <SwipeReplyRoot>
        <MessageRow m={rowMessage('m1', { author, authorId: 'u1', thread: { ...thread, unread } })} act={act} />
      </SwipeReplyRoot>
    </AuthorCardContext>
  )
  const { rerender } = render(row(false))
  drawn.mockClear()
  rerender(row(false))
  expect(drawn).not.toHaveBeenCalled()
  rerender(row(true))
  expect(drawn).toHaveBeenCalled()
})

test('a mention shines once somebody looks at it, and is seen when it has faded', async () => {
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  const phases: string[] = []
  const { host } = render(<p>Mention</p>)
  const flash = createMentionFlash({ element: () => host, onDone: () => phases.push('seen'), onMs: 30, fadeMs: 30 })
  const stop = flash.subscribe(() => phases.push(flash.read()))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(phases).toEqual([])
  hasFocus.mockReturnValue(true)
  window.dispatchEvent(new Event('focus'))
  await expect.poll(() => phases).toEqual(['on', 'fading', 'done', 'seen'])
  stop()
  hasFocus.mockRestore()
})

test('a GIF is asked for once, and again a minute after it couldn’t be had', async () => {
  let now = 0
  const play = vi
    .fn()
    .mockResolvedValueOnce({ kind: 'unreachable' })
    .mockResolvedValue({ kind: 'ok', value: { src: 'a', still: 'b' } })
  const provider = { id: 'klipy', placeholder: '', search: vi.fn(), popular: vi.fn(), play } as const
  const plays = createGifPlays(
    () => [provider],
    () => now,
  )
  const state = () => plays.read({ provider: 'klipy', id: '1', title: '', width: 1, height: 1 }).state
  expect(state()).toBe('loading')
  await expect.poll(state).toBe('gone')
  now = 60_000
  expect(state()).toBe('gone')
  now = 60_001
  expect(state()).toBe('loading')
  await expect.poll(state).toBe('ready')
  expect(play).toHaveBeenCalledTimes(2)
})
