import '#design/sheets.css'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { writesTo } from '#src/host/arrival.ts'
import { setDraft } from '#src/host/drafts/drafts.ts'
import { returnText, sendAsMessage } from '#src/host/drafts/sent-texts.ts'
import { render } from '#src/lib/testing/render.tsx'
import { stepOutside } from '#src/lib/steps.ts'
import { IsPaneShownContext } from '../news/tell-news.ts'
import type { SessionPort } from '../session/session-port.ts'
import { noAttachments } from './session-attachments.ts'
import { SessionComposer, type SessionComposerProps } from './session-composer.tsx'
import { SessionAuthorContext } from './session-contexts.ts'
import * as paneExamples from './session-pane.examples.tsx'
import { SessionPane } from './session-pane.tsx'
import { sessionRows } from './session-rows.tsx'

test('everybody can use it in each of its states', () => checkExamples(paneExamples))

const box = page.getByLabelText('Message this thread')
const send = page.getByRole('button', { name: 'Send' })

beforeEach(() => setDraft('t1', ''))

function write(props: Partial<SessionComposerProps> = {}) {
  const onSend = vi.fn<SessionPort['send']>(async () => {})
  render(
    <div {...writesTo('t1')}>
      <SessionComposer place="t1" items={[]} onSend={onSend} {...props} />
    </div>,
  )
  return onSend
}

const Pane = ({ session }: { readonly session: SessionPort }) => (
  <SessionAuthorContext value={{ name: 'Tide' }}>
    <div style={{ display: 'flex', height: 300 }}>
      <SessionPane projectId="p1" threadId="t1" canWrite chat={{ session, viewerId: 'me', rows: sessionRows }} />
    </div>
  </SessionAuthorContext>
)

test('what didn’t go out comes back, before what was written since', async () => {
  const onSend = write()
  const fail = () => Promise.reject(new Error('No'))
  onSend.mockImplementationOnce(fail)
  await userEvent.type(box, 'Hello{Enter}')
  await expect.element(box).toHaveValue('Hello')

  const { promise, reject } = Promise.withResolvers<void>()
  onSend.mockReturnValueOnce(promise)
  await userEvent.type(box, '{Enter}New')
  reject(new Error('No'))
  await userEvent.type(box, ' text')
  await expect.element(box).toHaveValue('Hello\nNew text')
  const ids = onSend.mock.calls.map(([, id]) => id)
  expect(new Set(ids).size, 'the first may have arrived').toBe(1)
})

test('the text of an input method isn’t sent, nor is an empty one', async () => {
  const onSend = write()
  await userEvent.type(box, ' {Enter}')
  box.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true }))
  await userEvent.type(box, 'Hi{Shift>}{Enter}{/Shift}you')
  expect(onSend).not.toHaveBeenCalled()
  await userEvent.click(send)
  expect(onSend).toHaveBeenCalledWith(' Hi\nyou', expect.any(String), [])
})

test('a question on the side takes no files with it', async () => {
  const [onSide, onFork, take] = [vi.fn(async () => true), vi.fn(async () => true), vi.fn(() => () => {})]
  const file = { key: 'k', name: 'a.txt', type: 'text/plain', size: 1 }
  const onSend = write({ onSide, onFork, attach: { ...noAttachments, files: [file], take } })
  await userEvent.type(box, '/')
  await expect.element(page.getByRole('option')).toHaveLength(2)
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await expect.element(box).toHaveValue('/fork ')
  await userEvent.keyboard('it{Enter}/b{Tab}Why?{Enter}')
  expect([onFork.mock.calls, onSide.mock.calls]).toEqual([[['it']], [['Why?']]])
  expect(take).not.toHaveBeenCalled()
  await userEvent.keyboard('/x{Enter}')
  expect(onSend).toHaveBeenCalledWith('/x', expect.any(String), [file])
  expect(take).toHaveBeenCalledOnce()
})

test('a question that couldn’t be asked comes back', async () => {
  write({ onSide: async () => false })
  await userEvent.type(box, '/btw Why?{Enter}')
  await expect.element(box).toHaveValue('/btw Why?')
})

test('a message that failed is tried again, or sent as the same one', async () => {
  const sends = vi.fn<SessionPort['send']>().mockRejectedValue(new Error('No'))
  const session: SessionPort = { follow: async () => null, send: sends, stop: async () => {} }
  const { unmount } = render(<Pane session={session} />)
  await userEvent.type(box, 'Hello{Enter}')
  await expect.element(page.getByText('This message didn’t go through.')).toBeVisible()
  await expect.element(box).toHaveAttribute('aria-invalid', 'true')
  await userEvent.type(box, '{Enter}')
  await expect.poll(() => sends.mock.calls.length).toBe(2)
  await expect.element(box).toHaveValue('Hello')
  sends.mockResolvedValue()
  await userEvent.click(page.getByRole('button', { name: 'Try again' }))
  await expect.element(box).toHaveValue('')
  await expect.element(box).not.toHaveAttribute('aria-invalid')
  expect(new Set(sends.mock.calls.map(([, id]) => id)).size).toBe(1)

  await userEvent.type(box, 'Not yet')
  unmount()
  render(<Pane session={session} />)
  await expect.element(box).toHaveValue('Not yet')
})

test('a message that the last page couldn’t send is there again, until it goes out or is deleted', async () => {
  for (const id of ['m1', 'm2']) {
    sendAsMessage(id, { session: 'session:kept', text: `Hello ${id}`, files: [] })
    returnText(id)
  }
  const sends = vi.fn<SessionPort['send']>(async () => {})
  render(<Pane session={{ key: 'session:kept', follow: async () => null, send: sends, stop: async () => {} }} />)
  await userEvent.click(page.getByRole('button', { name: 'Try again' }).first())
  await expect.poll(() => sends.mock.calls).toEqual([['Hello m1', 'm1', []]])
  await userEvent.click(page.getByRole('button', { name: 'Delete' }))
  await expect.element(page.getByText('Hello m2')).not.toBeInTheDocument()
  await expect.poll(() => ['m1', 'm2'].map(id => localStorage.getItem(`text:${id}`))).toEqual([null, null])

  sends.mockRejectedValue(new Error('No'))
  await userEvent.type(box, 'Once more{Enter}')
  await expect.element(page.getByText('This message didn’t go through.')).toBeVisible()
  await userEvent.keyboard('New')
  await expect.element(box, { message: 'a message of its own' }).toHaveValue('New')
  await userEvent.keyboard('{Enter}')
  await expect.element(box).toHaveValue('New')
  await userEvent.click(page.getByRole('button', { name: 'Delete' }).last())
  await expect.element(box).toHaveValue('')
  await userEvent.click(page.getByRole('button', { name: 'Delete' }))
})

test('a message that comes back leaves who searches alone', async () => {
  setDraft('t1', 'Hello')
  stepOutside(new KeyboardEvent('keydown', { key: 'k', ctrlKey: true }))
  write({ items: [{ kind: 'message', key: 'm1', id: 'm1', text: 'Hello', by: 'me', files: [], status: 'failed' }] })
  await expect.element(box).toHaveValue('Hello')
  expect(document.activeElement?.tagName).toBe('BODY')
})

test('without side questions a command is a message like any other', async () => {
  const onSend = write()
  await userEvent.type(box, '/btw Why?{Enter}')
  expect(onSend).toHaveBeenCalledWith('/btw Why?', expect.any(String), [])
})

test('work can be stopped while nothing is written', async () => {
  const onStop = vi.fn()
  write({ onStop })
  await userEvent.click(page.getByRole('button', { name: 'Stop' }))
  expect(onStop).toHaveBeenCalledOnce()
  await userEvent.type(box, 'Wait')
  await expect.element(send).toBeEnabled()
})

test('an answer is told once the worker has ended, nothing from before, and nothing where nobody looks', async () => {
  const text = (own: object) => `${JSON.stringify({ at: '1', ...own })}\n`
  const answering = (answer: string): SessionPort => {
    const parts = [
      text({ type: 'text', text: 'Old' }) + text({ type: 'idle' }),
      text({ type: 'text', text: 'I look at it' }) + text({ type: 'call', tool: 'sandbox.run' }),
      text({ type: 'text', text: answer }),
      text({ type: 'idle' }),
    ]
    return { follow: async () => new Response(parts.shift() ?? '').body, send: async () => {}, stop: async () => {} }
  }
  const told: string[] = []
  const watch = new MutationObserver(() => {
    const said = document.querySelector('[data-ui-sdk-announcer=""]')?.textContent
    if (said?.startsWith('Tide')) told.push(said) // others may still tell of something
  })
  watch.observe(document.body, { childList: true, subtree: true })
  render(
    <IsPaneShownContext value={false}>
      <Pane session={answering('Nobody sees it')} />
    </IsPaneShownContext>,
  )
  await expect.element(page.getByText('Nobody sees it')).toBeVisible()
  render(<Pane session={answering('It works')} />)
  await expect.poll(() => new Set(told), { timeout: 10_000 }).toEqual(new Set(['Tide replied. It works']))
  watch.disconnect()
})

test('the end stays in view, but not for who reads further up', async () => {
  const line = (text: string) => `${JSON.stringify({ type: 'message', at: '1', by: 'u1', messageId: text, text })}\n`
  const many = Array.from({ length: 30 }, (_, index) => line(`Message ${index}`)).join('')
  const news = [line('One more'), line('The last one')]
  const session: SessionPort = {
    follow: async from => new Response(from === 0 ? many : (news.shift() ?? '')).body,
    send: async () => {},
    stop: async () => {},
  }
  render(<Pane session={session} />)
  await expect.element(page.getByText('Message 29')).toBeInViewport()
  await expect.element(page.getByText('One more')).toBeInViewport()
  page.getByText('Message 3', { exact: true }).element().scrollIntoView()
  await expect.element(page.getByText('The last one')).toBeInTheDocument()
  await expect.element(page.getByText('Message 3', { exact: true })).toBeInViewport()
  await userEvent.type(box, 'My own words{Enter}')
  await expect.element(page.getByText('My own words')).toBeInViewport()
})
