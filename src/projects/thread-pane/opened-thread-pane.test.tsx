import '#design/sheets.css'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Thread, ThreadControl } from '#modules/thread/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { sendAsOwn } from '#src/conversation/session/send-as-own.ts'
import { threadSessionPort } from '#src/conversation/session/session-ports.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { OpenedThreadPane } from './opened-thread-pane.tsx'
import { StartedThreads } from './started-threads.tsx'

const at = '2026-05-03T08:00:00.000Z'
const thread: Thread = {
  id: 't1',
  projectId: 'p1',
  title: 'Sort it',
  state: 'waiting',
  requestedBy: 'u1',
  createdAt: at,
  updatedAt: at,
}
const refusal = (code: string) => () => {
  throw Object.assign(new Error(code), { code })
}
const none = () => []

function backendWith(answers: Parameters<typeof fakeBackend>[0], can: readonly ThreadControl[] = []) {
  return fakeBackend({
    'thread.get': () => thread,
    'thread.list': () => [thread],
    'thread.view': () => ({ thread, can, brief: 'By name, please.' }),
    'ask.listForPlace': none,
    'backgroundMessage.listForPlace': none,
    'environment.listMachineUses': none,
    'binding.list': none,
    'pullRequest.listForPlace': none,
    'model.list': none,
    'output.list': none,
    'model.forPlace': () => ({ rows: [] }),
    ...answers,
  })
}

const show = (backend: ReturnType<typeof fakeBackend>, content: ReactNode) => renderWith(backend, content)

const onHome = vi.fn()
const pane = (
  <OpenedThreadPane
    threadId="t1"
    projectId="p1"
    projectName="Tidepool"
    canManageServer={false}
    canEdit
    onHome={onHome}
    onOpenThread={() => {}}
  />
)

test.each([
  ['FORBIDDEN', true, "You're no longer in Tidepool"],
  ['NOT_FOUND', false, "You can't open this"],
  ['INTERNAL', false, 'Couldn’t load this thread'],
  ['INTERNAL', true, 'Couldn’t check what you can do here'],
])('with the answer %s (the thread was seen before: %s) it says "%s"', async (code, isKnown, text) => {
  const gone = { 'thread.get': refusal(code), 'thread.list': none }
  show(backendWith({ 'thread.view': refusal(code), ...(!isKnown && gone) }), pane)
  await expect.element(page.getByText(text)).toBeVisible()
  expect(page.getByRole('button', { name: 'Thread actions' }).elements()).toEqual([])
})

test('a thread that couldn’t be stopped says how it still stands; it keeps its title without a new one', async () => {
  show(backendWith({ 'thread.stop': refusal('BAD_STATE') }, ['rename', 'stop']), pane)
  const menu = page.getByRole('button', { name: 'Thread actions' })
  await userEvent.click(menu)
  await userEvent.click(page.getByRole('menuitem', { name: 'Stop' }))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Couldn’t stop the thread')
  await expect.element(page.getByRole('alert')).toHaveTextContent('It’s still waiting on you. Try again in a moment.')

  await userEvent.click(menu)
  await userEvent.click(page.getByRole('menuitem', { name: 'Rename' }))
  await userEvent.fill(page.getByLabelText('Thread title'), '  ')
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeDisabled()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('heading', { name: 'Sort it' })).toBeVisible()
})

test('a thread is stopped once all words are there, and only once', async () => {
  const { promise, resolve } = Promise.withResolvers<void>()
  const port = threadSessionPort('t1', 'p1')
  vi.spyOn(port, 'send').mockReturnValueOnce(promise).mockResolvedValue()
  for (const id of ['m1', 'm2']) void sendAsOwn('t1', port, 'Go on', id, [])
  const stop = vi.fn(() => ({ ...thread, state: 'stopped' }))
  show(backendWith({ 'thread.stop': stop }, ['stop']), pane)
  for (let presses = 0; presses < 2; presses++) {
    await userEvent.click(page.getByRole('button', { name: 'Thread actions' }))
    await userEvent.click(page.getByRole('menuitem', { name: 'Stop' }))
  }
  expect(stop).not.toHaveBeenCalled()
  resolve()
  await expect.poll(() => stop.mock.calls.length).toBeGreaterThan(0)
  await new Promise(done => setTimeout(done, 50))
  expect(stop).toHaveBeenCalledOnce()
})

test('a fork whose answer was lost is tried again for ten minutes; then the same is another one', async () => {
  const requestIds: unknown[] = []
  const start = ({ requestId }: Record<string, unknown>) => {
    requestIds.push(requestId)
    throw new TypeError('Failed to fetch')
  }
  show(backendWith({ 'thread.start': start }, ['rename']), pane)
  const now = vi.spyOn(Date, 'now')
  for (const minutes of [0, 9, 20]) {
    now.mockReturnValue(Date.parse(at) + minutes * 60_000)
    await userEvent.click(page.getByRole('button', { name: 'Thread actions' }))
    await userEvent.click(page.getByRole('menuitem', { name: 'Fork' }))
    await expect.element(page.getByRole('alert')).toHaveTextContent('Couldn’t fork')
  }
  now.mockRestore()
  const [first, again, later] = requestIds
  expect([again === first, later === first]).toEqual([true, false])
})

test('a person gets from a thread back to all of them', async () => {
  show(backendWith({}), pane)
  await userEvent.click(page.getByRole('button', { name: 'Back to threads' }))
  expect(onHome).toHaveBeenCalledOnce()
})

test('a failed side question is asked again, and a long one shown whole', async () => {
  const question = `Which ports are ${'really '.repeat(12)}open?`
  const side: Thread = { ...thread, title: question, state: 'failed', cameFrom: { threadId: 't0', kind: 'side' } }
  const reopen = vi.fn(() => side)
  const answers = { 'thread.reopen': reopen, 'thread.view': () => ({ thread: side, can: [], brief: question }) }
  show(backendWith(answers), <StartedThreads threads={[side]} canEdit />)
  await userEvent.click(page.getByRole('button', { name: /^Show all of the side question: Which ports/ }))
  await expect.element(page.getByText(question)).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Try again' }))
  await vi.waitFor(() => expect(reopen).toHaveBeenCalled())
})
