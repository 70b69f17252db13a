import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { keepRevisions } from './keep-revisions.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function writing() {
  const doc = { text: 'a', online: true }
  const send = vi.fn<(text: string) => Promise<boolean>>(async () => true)
  const revisions = keepRevisions({ read: () => doc.text, send, canSend: () => doc.online })
  revisions.begin('a')
  const write = (text: string) => {
    doc.text = text
    revisions.changed()
  }
  return { doc, send, revisions, write, sent: () => send.mock.calls.map(([text]) => text) }
}
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)

test('a revision is kept when its writer pauses, and only if something is different', async () => {
  const { revisions, write, sent } = writing()
  for (const text of ['ab', 'abc', 'abcd']) {
    write(text)
    await wait(1_400)
  }
  expect(sent()).toEqual([])
  await wait(100)
  expect(sent()).toEqual(['abcd'])
  expect(revisions.state.get()).toBe('saved')
  write('abcd')
  await wait(1_500)
  expect(sent()).toEqual(['abcd'])
})

test('what is written offline is kept later, and so is what couldn’t be kept', async () => {
  const { doc, send, revisions, write, sent } = writing()
  doc.online = false
  write('ab')
  await wait(2_000)
  expect(sent()).toEqual([])
  doc.online = true
  send.mockResolvedValueOnce(false)
  revisions.resume()
  await wait(0)
  expect(revisions.state.get()).toBe('failed')
  revisions.resume()
  await wait(0)
  expect(sent()).toEqual(['ab', 'ab'])
  expect(revisions.state.get()).toBe('saved')
})

test('the last words are kept when the document is closed', async () => {
  const { revisions, write, sent } = writing()
  write('ab')
  revisions.stop()
  await wait(5_000)
  expect(sent()).toEqual(['ab'])
})
