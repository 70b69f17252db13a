import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { NotAgreedError } from '#src/lib/asked-first.ts'
import {
  asNoAnswer,
  failureMessage,
  isNetworkFailure,
  saveFailureText,
  toastFailure,
  withFailureMessage,
} from './failure-message.ts'

const platform = { onLine: true }
beforeEach(() => {
  platform.onLine = true
  vi.stubGlobal('navigator', platform)
})
afterEach(() => vi.unstubAllGlobals())

const timeout = new DOMException('The operation timed out.', 'TimeoutError')
const issues = ['a', 'b', 'c', 'd'].map(path => ({ path, message: path === 'b' ? '' : 'is missing' }))

it.each([
  [new TypeError('Failed to fetch'), "That didn't go through. Check your connection, then try again."],
  [new TypeError('NetworkError when attempting'), "That didn't go through. Check your connection, then try again."],
  [timeout, "That didn't go through. Check your connection, then try again."],
  [new TypeError('x is not a function'), 'x is not a function'],
  [new RpcError('NOT_FOUND', 'No network here', 404), 'No network here'],
  [new RpcError('INVALID_INPUT', 'Not valid', 400, issues), 'Not valid (a: is missing; b; c: is missing)'],
  [new RpcError('INTERNAL', 'HTTP 502', 502), "That didn't go through."],
  [new RpcError('INTERNAL', "HTTP 200: the answer wasn't valid JSON", 200), "That didn't go through."],
  [new Error(''), "That didn't go through."],
  ['text', "That didn't go through."],
])('words %s', (error, sentence) => expect(failureMessage(error)).toBe(sentence))

it('blames the connection for every failure while offline', () => {
  platform.onLine = false
  expect(failureMessage(new RpcError('NOT_FOUND', 'No such place', 404), 'Not saved.', 'save again')).toBe(
    'Not saved. Check your connection, then save again.',
  )
  expect(saveFailureText(new Error(''))).toBe('Couldn’t save. Check your connection, then try again.')
})

it('recognises a request without an answer after it was renamed', () => {
  const renamed = asNoAnswer(timeout)
  expect(renamed).toBeInstanceOf(TypeError)
  expect(renamed).toMatchObject({ name: 'NoAnswerError', cause: timeout, message: failureMessage(timeout) })
  expect(isNetworkFailure(renamed)).toBe(true)
  const refusal = new RpcError('FORBIDDEN', 'No', 403)
  expect(asNoAnswer(refusal)).toBe(refusal)
})

it('turns a failure into a sentence or a notice, and leaves a value alone', async () => {
  const refusal = new RpcError('FORBIDDEN', 'Not yours', 403)
  await expect(withFailureMessage(Promise.reject(refusal), 'Not saved.')).rejects.toMatchObject({
    message: 'Not yours',
    cause: refusal,
  })
  expect(await toastFailure(Promise.resolve(1))).toBe(1)
  expect(await toastFailure(Promise.reject(new NotAgreedError()))).toBeUndefined()
  expect(defaultToaster.toasts()).toEqual([])
  expect(await toastFailure(Promise.reject(new Error('')))).toBeUndefined()
  expect(defaultToaster.toasts()).toMatchObject([{ type: 'error', title: 'Something went wrong.' }])
})
