import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { poll } from './poll.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const answerAfter = (ms: number, answer: string) =>
  new Promise<string>(resolve => setTimeout(() => resolve(answer), ms))

test('a slow answer doesn’t bring back what a later one has replaced', async () => {
  const answers = [answerAfter(1900, 'before'), answerAfter(1600, 'now')]
  const taken: string[] = []
  const stop = poll({
    ask: () => answers.shift() ?? Promise.reject(new Error('offline')),
    everyMs: 1500,
    onAnswer: answer => taken.push(answer),
  })
  await vi.advanceTimersByTimeAsync(4000)
  stop()
  expect(taken).toEqual(['now'])
})

test('nothing is told after the end', async () => {
  const told = vi.fn()
  const stop = poll({ ask: () => answerAfter(10, 'late'), everyMs: 1500, onAnswer: told, onError: told })
  stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(told).not.toHaveBeenCalled()
})
