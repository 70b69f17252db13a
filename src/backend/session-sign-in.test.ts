import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { resetPatiently, signInPatiently, type AuthAdapter } from './session-sign-in.ts'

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

test.each([
  // An earlier try had set the password.
  { refusal: 'code', signIn: '', outcome: 'signed in' },
  { refusal: 'code', signIn: 'wrong', outcome: 'code' },
  { refusal: 'code', signIn: 'offline', outcome: 'offline' },
  { refusal: 'short', signIn: '', outcome: 'short' },
])('a reset refused as $refusal, then $signIn, ends in $outcome', async ({ refusal, signIn, outcome }) => {
  const adapter = {
    resetWithEmailCode: () => Promise.reject(new Error(refusal)),
    signIn: async () => {
      if (signIn) throw new Error(signIn)
    },
  }
  const ended = resetPatiently(adapter, 'ann@example.com', '123456', 'secret').then(
    () => 'signed in',
    (error: Error) => error.message,
  )
  expect(await ended).toBe(outcome)
})
