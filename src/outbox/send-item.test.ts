import { afterEach, expect, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { OutboxItem } from './outbox-item.ts'
import { sendItem, type SendRequest, type SendRules } from './send-item.ts'

afterEach(() => void vi.useRealTimers())

const item: OutboxItem = { key: 'k', sendKey: 's', scope: 'c', payload: { text: 'hi' }, at: 1, state: 'sending' }
const { signal } = new AbortController()
const limited = (message: string) => new RpcError('RATE_LIMITED', message, 429)
const unavailable = new RpcError('INTERNAL', 'restarting', 503)
const refused = new RpcError('FORBIDDEN', 'You can’t write here.', 403)
const noAnswer = new TypeError('fetch failed')
const wait4 = limited('Slow down, send again in 4 seconds.')

type Case = { errors: Error[]; online?: boolean; isTransient?: () => boolean; pauses: number[]; outcome: unknown }
const failure = (error: Error) => ({ failure: { problem: error.message, lost: false } })
const cases: Record<string, Case> = {
  'waits as long as asked': {
    errors: [limited('Wait a few seconds.'), wait4],
    pauses: [3000, 5000],
    outcome: { posted: 'm1' },
  },
  'a long wait is a refusal': {
    errors: [limited('send again in 30 seconds')],
    pauses: [],
    outcome: failure(limited('send again in 30 seconds')),
  },
  'waits six times, then gives up': {
    errors: Array(7).fill(wait4),
    pauses: Array(6).fill(5000),
    outcome: failure(wait4),
  },
  'a failing server gets a second chance': { errors: [unavailable], pauses: [500], outcome: { posted: 'm1' } },
  'but no third one': { errors: [unavailable, unavailable], pauses: [500], outcome: failure(unavailable) },
  'unless the caller wants it back': {
    errors: [unavailable],
    isTransient: () => true,
    pauses: [],
    outcome: unavailable,
  },
  'what got no answer is tried later': { errors: [noAnswer], pauses: [], outcome: noAnswer },
  'and so is everything while offline': { errors: [refused], online: false, pauses: [], outcome: refused },
  'a refusal is final': { errors: [refused], pauses: [], outcome: failure(refused) },
}

test.each(Object.entries(cases))('%s', async (_, { errors, online = true, isTransient, pauses, outcome }) => {
  const left = [...errors]
  const rules: SendRules = {
    send: async ({ key, sendKey, payload }) => {
      expect({ key, sendKey, payload }).toEqual({ key: 's', sendKey: 's', payload: { text: 'hi' } })
      const error = left.shift()
      if (error) throw error
      return 'm1'
    },
    explain: error => ({ problem: error instanceof Error ? error.message : '', lost: error === noAnswer }),
    isTransient,
  }
  const paused: number[] = []
  const pause = async (ms: number) => paused.push(ms) > 0
  expect(
    await sendItem(item, rules, { isOnline: () => online, pause, signal }).catch((error: unknown) => error),
  ).toEqual(outcome)
  expect(paused).toEqual(pauses)
})

test('a try that nobody answers counts as lost after 30 seconds', async () => {
  vi.useFakeTimers()
  let end: AbortSignal | undefined
  const send = (request: SendRequest) => {
    end = request.signal
    return new Promise(() => {})
  }
  const rules: SendRules = { send, explain: () => ({ problem: 'no answer' }), isTransient: () => false }
  const outcome = sendItem(item, rules, { isOnline: () => true, pause: async () => true, signal }).catch(String)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await outcome).toBe('Error: The backend gave no answer')
  expect(end?.aborted).toBe(true) // else the next try would wait for it
})
