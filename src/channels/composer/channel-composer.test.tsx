import '#design/sheets.css'
import { type RefObject, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { customEmojiContext } from '#src/conversation/emoji/custom-emoji-context.ts'
import { gifServices } from '#src/conversation/gifs/testing/gif-services.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { endText, returnText } from '#src/host/drafts/sent-texts.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { ComposerHandle, ViewComposerProps } from '../message-view/view-composer.ts'
import * as channelComposer from './channel-composer.examples.tsx'
import { ChannelComposer } from './channel-composer.tsx'
import { composerPlaceholder } from './composer-labels.ts'
import { typingSentence } from './typing-line.tsx'

const PLACES = ['c1', 'c2']

beforeEach(() => PLACES.forEach(place => setDraft(place, '')))
afterEach(() => {
  defaultToaster.dismiss()
  vi.unstubAllGlobals()
})

type Send = NonNullable<ViewComposerProps['onSend']>
type Sent = Parameters<Send>

function openComposer(given: Partial<ViewComposerProps> = {}) {
  const sent: Sent[] = []
  const onSend = vi.fn<Send>(async (...message) => {
    sent.push(message)
    return undefined
  })
  const onSent = vi.fn()
  const handle: RefObject<ComposerHandle | null> = { current: null }
  const answered: RowMessage = { id: 'm1', author: { name: 'Ana' }, authorId: 'ana', at: 0, text: 'Hi' }
  function View(props: Partial<ViewComposerProps>) {
    const [reply, setReply] = useState<RowMessage | undefined>(answered)
    return (
      <customEmojiContext.Provider value={emoji}>
        <ChannelComposer
          ref={handle}
          channelId="c1"
          name="general"
          mark="#"
          thread={false}
          maxLength={100}
          mentionables={NOBODY}
          typers={NOBODY}
          sendPending={false}
          sendCurrent={() => true}
          catchUpReading={false}
          activeReply={reply}
          onCancelReply={() => setReply(undefined)}
          onEditLast={() => true}
          onSend={onSend}
          onSent={onSent}
          {...given}
          {...props}
        />
      </customEmojiContext.Provider>
    )
  }
  const { rerender } = render(<View />)
  return { sent, onSend, onSent, handle, show: (props: Partial<ViewComposerProps>) => rerender(<View {...props} />) }
}
const emoji = [{ id: 'e1', name: 'apple', url: 'data:,' }]
const NOBODY: ViewComposerProps['typers'] = []
const field = page.getByRole('textbox', { name: 'Message #general' })
const send = page.getByRole('button', { name: 'Send', exact: true })
const written = () => field.element().textContent
const toasts = () => defaultToaster.toasts().map(({ title }) => title)
const type = async (keys: string) => {
  await userEvent.click(field)
  await userEvent.keyboard(keys)
}

test('everybody can use it in each of its states', () => checkExamples(channelComposer))

test('others hear of typing, not of a draft that is opened', async () => {
  const onType = vi.fn()
  setDraft('c1', '@Ann ')
  openComposer({ onType, mentionables: [{ id: 'u1', name: 'Ann' }] })
  await expect.poll(() => getDraft('c1')).toBe('[@Ann](person:u1) ')
  expect(onType).not.toHaveBeenCalled()
  await type('a')
  expect(onType).toHaveBeenCalledOnce()
})

test('a message goes out as an answer, and leaves the composer empty', async () => {
  const { sent, onSent } = openComposer()
  await expect.element(send).toBeDisabled()
  await type('Hello  {Enter}')
  expect(sent).toEqual([['Hello', [], 'm1', undefined]])
  await expect.poll(written).toBe('')
  expect([getDraft('c1'), onSent.mock.calls.length]).toEqual(['', 1])
  await expect.element(page.getByText('Replying to')).not.toBeInTheDocument()
})

test('a queued message leaves the composer at once, and comes back when nobody takes it', async () => {
  const { onSend } = openComposer()
  onSend.mockResolvedValue('k1')
  await type('Hello{Enter}')
  await expect.poll(written).toBe('')
  await type('And')
  returnText('k1')
  await expect.poll(() => getDraft('c1')).toBe('Hello\nAnd')
  endText('k1')
  await expect.poll(() => getDraft('c1')).toBe('And')
})

test('a message stays until it is on its way, and only once', async () => {
  const { onSend } = openComposer()
  let answer = () => {}
  onSend.mockReturnValue(new Promise(resolve => (answer = () => resolve(undefined))))
  await type('Hi{Enter}{Enter}')
  await expect.element(page.getByText('Sending…')).toBeVisible()
  expect([written(), onSend.mock.calls.length]).toEqual(['Hi', 1])
  await userEvent.keyboard('!')
  answer()
  await expect.element(page.getByText('Sending…')).not.toBeInTheDocument()
  expect(written()).toBe('Hi!')
})

test.each([
  { text: '/catchup', during: '', after: '/catchup' },
  { text: '/agent:run x', during: '/agent:run x', after: '/agent:run x' },
])('$text that fails is still there', async ({ text, during, after }) => {
  const { onSend } = openComposer()
  let fail = () => {}
  onSend.mockReturnValue(new Promise((_, reject) => (fail = () => reject(new Error('Not now.')))))
  await type(`${text}{Escape}{Enter}`)
  await expect.poll(written).toBe(during)
  fail()
  await expect.poll(toasts).toEqual(['Not now.'])
  await expect.poll(written).toBe(after)
})

test('another place has its own text, which a late answer leaves alone', async () => {
  const { onSend, show } = openComposer()
  let answer = () => {}
  onSend.mockReturnValue(new Promise(resolve => (answer = () => resolve(undefined))))
  setDraft('c2', 'Other')
  await type('Hi{Enter}')
  show({ channelId: 'c2' })
  await expect.poll(written).toBe('Other')
  setDraft('c2', 'From another window')
  await expect.poll(written).toBe('From another window')
  answer()
  await expect.poll(() => getDraft('c1')).toBe('')
  expect(written()).toBe('From another window')
})

test('/gif sends nothing and opens the picker on its search', async () => {
  vi.stubGlobal('fetch', gifServices([]).fetch)
  const { sent } = openComposer()
  await type('/gif cats{Enter}')
  await expect.element(page.getByRole('combobox', { name: 'Search GIFs' })).toHaveValue('cats')
  expect([sent, written()]).toEqual([[], ''])
})

test('/poll asks for a poll, and the keys come back to the text', async () => {
  openComposer()
  await type('/po{Enter}')
  await userEvent.fill(page.getByLabelText('Question'), 'Film?')
  await expect.element(page.getByRole('button', { name: 'Start poll' })).toBeDisabled()
  await userEvent.fill(page.getByLabelText('Answer 2', { exact: true }), 'No')
  await expect.element(page.getByLabelText('Answer 3', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveFocus()
})

test('a bot starts with its command, which comes back when that fails', async () => {
  const onMeet = vi.fn(async () => {
    throw new Error('Too many bots.')
  })
  const { sent } = openComposer({ onMeet })
  await type('/bot water the plants{Enter}')
  await expect.poll(toasts).toEqual(['Too many bots.'])
  expect([onMeet.mock.calls, written(), sent]).toEqual([[['/bot water the plants']], '/bot water the plants', []])
  await type('{Control>}a{/Control}/bot remember that{Enter}')
  await expect.poll(() => sent.map(([text]) => text)).toEqual(['/bot remember that'])
})

test('pasted files go with the message once they have arrived', async () => {
  let arrive = () => {}
  const onUpload = () => new Promise<string>(resolve => (arrive = () => resolve('k1/a.txt')))
  const { sent } = openComposer({ onUpload })
  await type('Hi')
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File(['x'], 'a.txt'))
  field.element().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await expect.element(page.getByRole('button', { name: 'Send (waiting for uploads)' })).toBeDisabled()
  await userEvent.keyboard('{Enter}')
  expect(sent).toEqual([])
  arrive()
  await userEvent.click(send)
  expect(sent[0]?.slice(0, 2)).toEqual(['Hi', [{ key: 'k1/a.txt' }]])
  await expect.element(page.getByText('a.txt')).not.toBeInTheDocument()
})

test('what is written while a file is being sent is the next message', async () => {
  let answer = () => {}
  const onSend = () => new Promise<undefined>(resolve => (answer = () => resolve(undefined)))
  const { handle } = openComposer({ onUpload: async () => 'k1/a.txt', onSend })
  handle.current?.attach([new File(['x'], 'a.txt')])
  await type('The first')
  await userEvent.click(send)
  await type(' and the second')
  answer()
  await expect.element(page.getByText('a.txt')).not.toBeInTheDocument()
  expect(written()).toBe(' and the second')
})

test('cells of a table are pasted as text, though a picture of them comes along', async () => {
  openComposer({ onUpload: async () => 'k1/a.png', maxLength: 10 })
  const paste = (text: string) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', text)
    clipboardData.items.add(new File(['x'], 'image.png'))
    field.element().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }
  await userEvent.click(field)
  paste('a\tb\nc\td')
  await expect.poll(written).toBe('a\tb\nc\td')
  paste('and more')
  expect([written(), toasts()]).toEqual(['a\tb\nc\td', ['Messages here are up to 10 characters']])
  paste('/home/ana/image.png')
  await expect.element(page.getByText('image.png')).toBeVisible()
})

test('who is timed out sees until when', async () => {
  const { 'timed out': TimedOut, 'timed out in the middle of a sentence': TimedOutWriting } = channelComposer.examples
  render(<TimedOut />)
  await expect.element(field).toHaveAttribute('aria-placeholder', expect.stringMatching(/^You're timed out until \d/))
  await expect.element(field).toHaveAttribute('contenteditable', 'false')
  render(<TimedOutWriting />)
  await expect.element(page.getByText(/^You're timed out until \d/)).toBeVisible()
})

test('the keys above the text edit the last message and call off an answer', async () => {
  const onEditLast = vi.fn(() => true)
  openComposer({ onEditLast })
  await type('{Alt>}{ArrowUp}{/Alt}{ArrowUp}a{ArrowUp}{Escape}')
  expect(onEditLast).toHaveBeenCalledOnce()
  await expect.element(page.getByText('Replying to')).not.toBeInTheDocument()
})

test('an emoji goes where the caret was', async () => {
  openComposer()
  await type('ab{ArrowLeft}')
  await userEvent.click(page.getByRole('button', { name: 'Add an emoji' }))
  await userEvent.click(page.getByRole('button', { name: ':apple:' }))
  await expect.poll(written).toBe('a:apple:b')
  await userEvent.keyboard('!')
  expect(written()).toBe('a:apple:!b')
})

test('a long name is cut in the empty field', () => {
  const place = { name: 'n'.repeat(40), mark: '#', thread: false }
  expect(composerPlaceholder(place)).toBe(`Message #${'n'.repeat(31)}…`)
})

test.each([
  [['A'], 'A is typing'],
  [['A', 'B'], 'A and B are typing'],
  [['A', 'B', 'C'], 'A, B and C are typing'],
  [['A', 'B', 'C', 'D', 'E', 'F'], 'A, B and 4 others are typing'],
])('%j: %s', (names, sentence) => {
  expect(
    typingSentence(names)
      .map(part => (typeof part === 'string' ? part : part.name))
      .join(''),
  ).toBe(sentence)
})
