import { afterEach, expect, test, vi } from 'vitest'
import { createKeyed, KEPT_MS } from './kept-keys.ts'

afterEach(() => vi.useRealTimers())

const lost = () => Promise.reject(new TypeError('Failed to fetch'))
const done = () => Promise.resolve()

test.each([
  ['after it was done', done, 'A', false, 0, false],
  ['after its answer was lost', lost, 'A', false, 9, true],
  ['long after its answer was lost', lost, 'A', false, 11, true],
  ['long after its answer was lost, where keys outlive their form', lost, 'A', false, 11, false, KEPT_MS],
  ['after its answer was lost, with other words', lost, 'B', false, 0, false],
  ['after its answer was lost, once it shows', lost, 'A', true, 0, false],
])('the same again %s', async (_, answer, text, isShown, minutes, isSame, keptMs?: number) => {
  const keyed = createKeyed(undefined, undefined, keptMs)
  const keys: string[] = []
  const say = (sent: string, work: () => Promise<void>) =>
    keyed('say', key => (keys.push(key), work()), { sent, shows: () => isShown }).catch(() => {})
  await say('A', answer)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 })
  await say(text, done)
  expect(keys[0] === keys[1]).toBe(isSame)
})

test('what is mended in a later step does the first one no second time', async () => {
  const keyed = createKeyed()
  const keys: string[][] = []
  const post = (sent: string, work: () => Promise<void>) =>
    keyed('send', first => keyed('name', second => (keys.push([first, second]), work()), { sent })).catch(() => {})
  await post('Crabb', lost)
  await post('Crab', done)
  expect(keys[0]?.map((key, step) => key === keys[1]?.[step])).toEqual([true, false])
})
