import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { signInPatiently, type AuthAdapter } from './session-sign-in.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Case = { create?: boolean; answers: string[]; creates: boolean[]; outcome: string }

test.each<Case>([
  { answers: ['wrong'], creates: [false], outcome: 'wrong' },
  { answers: ['offline', ''], creates: [false, false], outcome: 'signed in' },
  { answers: ['offline', 'offline'], creates: [false, false], outcome: 'offline' },
  // The account was made by the first try, whose answer was lost.
  { create: true, answers: ['offline', 'email-taken', ''], creates: [true, true, false], outcome: 'signed in' },
  { create: true, answers: ['offline', 'taken', 'wrong'], creates: [true, true, false], outcome: 'taken' },
  { create: true, answers: ['taken'], creates: [true], outcome: 'taken' },
])('answers $answers end in "$outcome"', async ({ create = false, answers, creates, outcome }) => {
  const tried: boolean[] = []
  const signIn: AuthAdapter['signIn'] = async (_email, _password, isNew) => {
    tried.push(isNew)
    const word = answers[tried.length - 1]
    if (word) throw new Error(word)
  }
  const ended = signInPatiently({ signIn }, 'ann@example.com', 'secret', create).then(
    () => 'signed in',
    (error: Error) => error.message,
  )
  await vi.runAllTimersAsync()
  expect(await ended).toBe(outcome)
  expect(tried).toEqual(creates)
})
