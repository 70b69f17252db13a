import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { presenceLease } from './presence-lease.ts'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test('a place hears every half minute that somebody is there, and once that they left', async () => {
  const status = { scopeId: 'server:s1', userId: 'me', online: true, idle: false }
  const backend = fakeBackend({ 'presence.heartbeat': () => status, 'presence.goOffline': () => status })
  const stop = presenceLease(backend.client, 'server:s1')()
  await vi.advanceTimersByTimeAsync(3000)
  await vi.advanceTimersByTimeAsync(60_000)
  stop()
  await vi.advanceTimersByTimeAsync(60_000)
  const calls = ['heartbeat', 'heartbeat', 'heartbeat', 'goOffline']
  expect(backend.called()).toEqual(calls.map(name => `presence.${name}`))
  const sessions = new Set(backend.inputs().map(input => (input as { session: string }).session))
  expect(sessions.size).toBe(1)

  presenceLease(backend.client, 'dm:d1')()()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(backend.called().slice(4)).toEqual(['presence.goOffline'])
})
