import { afterEach, expect, test, vi } from 'vitest'
import { VoiceJoinError } from '../transport/voice-join-error.ts'
import { classifyShareFailure, startScreenShare } from './start-screen-share.ts'
import { problemAction, voiceProblem } from './voice-problem.ts'

afterEach(() => void vi.restoreAllMocks())

const on = (userAgent: string) => vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)

test.each([
  ['Windows NT', 'NotAllowedError', 'microphone', "harborloom can't use your microphone", 'Open settings'],
  ['Windows NT', 'NotAllowedError', 'screen', "harborloom can't use your screen", 'Retry'],
  ['Macintosh', 'SecurityError', 'screen', "harborloom can't use your screen", 'Open settings'],
  ['Linux', 'NotFoundError', 'camera', 'No camera found', 'Voice settings'],
  ['Linux', 'NotReadableError', 'microphone', 'Your microphone is busy', 'Retry'],
  ['Linux', 'NotFoundError', 'screen', "Didn't work", 'Retry'],
] as const)('on %s, %s of the %s reads "%s" and offers "%s"', (system, name, device, title, button) => {
  on(system)
  vi.spyOn(console, 'error').mockReturnValue()
  const problem = voiceProblem("Didn't work", new DOMException('', name), device)
  expect(problem.title).toBe(title)
  expect(problemAction(problem, () => {})?.label).toBe(button)
})

test('what is written for people is shown as it is', () => {
  expect(voiceProblem("Didn't work", new VoiceJoinError('Sign in first.'), 'microphone')).toEqual({
    title: 'Sign in first.',
  })
})

const refusal = (message = 'Permission denied') => new DOMException(message, 'NotAllowedError')

test.each([
  ['denied', undefined, 0, false, 'blocked'],
  ['granted', refusal('Permission denied by system'), 2000, false, 'blocked'],
  ['granted', refusal(), 2000, true, 'cancelled'],
  ['unknown', refusal(), 100, true, 'blocked'],
  ['unknown', refusal(), 100, false, 'failed'],
  ['granted', new Error('No screen'), 2000, true, 'failed'],
])('with access %s, %s after %i ms (Mac: %s) is %s', (access, error, elapsedMs, isMac, outcome) => {
  expect(classifyShareFailure({ access, error, elapsedMs, isMac })).toBe(outcome)
})

test('a failed share is told once, and the button works again', async () => {
  const error = new Error('No screen')
  const steps = { opening: vi.fn(), blocked: vi.fn(), failed: vi.fn(), log: vi.fn() }
  const self = { screenShareEnabled: false, enableScreenShare: () => Promise.reject(error) }
  const outcome = await startScreenShare(self, { ...steps, access: async () => 'granted', mac: false, now: () => 0 })
  expect(outcome).toBe('failed')
  expect(steps.opening.mock.calls).toEqual([[true], [false]])
  expect(steps.failed).toHaveBeenCalledExactlyOnceWith(error)
  expect(steps.blocked).not.toHaveBeenCalled()
})
