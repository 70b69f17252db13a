import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installSfuFetchGuard } from './sfu-fetch-guard.ts'

const PREFIX = 'https://host/api/voice/sfu'
const real = globalThis.fetch
const page = vi.fn<typeof fetch>()

beforeEach(() => {
  page.mockReset()
  globalThis.fetch = page
})
afterEach(() => void (globalThis.fetch = real))

const guard = (room: string, isLeft = false) => {
  const onSessionError = vi.fn()
  const stop = installSfuFetchGuard({ prefix: PREFIX, room, isLeft: () => isLeft, onSessionError })
  return { onSessionError, stop }
}
const ask = (path: string, room = 'c-1') => fetch(`${PREFIX}/${path}?room=${room}`, { method: 'POST' })

test.each([
  ['sessions/new', 200, {}, "Voice server didn't return a session ID."],
  ['sessions/new', 200, { sessionId: 'undefined' }, "Voice server didn't return a session ID."],
  ['sessions/new', 503, { errorDescription: ' Closed at night ' }, 'Closed at night'],
  ['sessions/new', 503, null, "Voice isn't set up on this server yet."],
  ['sessions/new', 500, null, "Couldn't start voice session (500)."],
  ['sessions/s-1/tracks/new', 401, null, 'Sign in first.'],
  ['sessions/s-1/tracks/new', 403, { error: { message: 'Full' } }, 'Full'],
])('%s answered with %i %j ends the meeting: %s', async (path, status, body, message) => {
  const { onSessionError, stop } = guard('c-1')
  page.mockResolvedValue(Response.json(body, { status }))
  await expect(ask(path)).rejects.toThrow(message)
  expect(onSessionError).toHaveBeenCalledWith(expect.objectContaining({ message }))
  stop()
})

test('what isn’t for the voice server, or can be used, passes as it is', async () => {
  const { onSessionError, stop } = guard('c-1')
  const cases = [
    `${PREFIX}/sessions/s-1/tracks/new?room=c-1`,
    `${PREFIX}-other/sessions/new`,
    'https://else/sessions/new',
  ]
  for (const address of cases) {
    const answer = Response.json({ errorCode: 'not_found' }, { status: 404 })
    page.mockResolvedValueOnce(answer)
    expect(await fetch(address)).toBe(answer)
  }
  expect(onSessionError).not.toHaveBeenCalled()
  stop()
  expect(globalThis.fetch).toBe(page)
})

test('a session that is none is never asked for', async () => {
  const { stop } = guard('c-1')
  await expect(ask('sessions/null/tracks/new')).rejects.toThrow('Missing voice session ID.')
  expect(page).not.toHaveBeenCalled()
  stop()
})

test('a call that still leaves and the next one hear of their own refusals only', async () => {
  page.mockImplementation(async () => Response.json(null, { status: 403 }))
  const [old, next] = [guard('c-1'), guard('c-2')]
  await expect(ask('sessions/s-1/renegotiate', 'c-1')).rejects.toThrow()
  expect(next.onSessionError).not.toHaveBeenCalled()
  expect(old.onSessionError).toHaveBeenCalledOnce()
  old.stop()
  expect(globalThis.fetch).not.toBe(page)
  next.stop()
  expect(globalThis.fetch).toBe(page)
})
