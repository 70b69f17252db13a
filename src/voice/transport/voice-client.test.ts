import { expect, test, vi } from 'vitest'
import { createVoiceClient } from './voice-client.ts'

const room = { scopeId: 'server:s-1', roomId: 'c-1' }

const clientWith = (answer: () => Response) => {
  const fetch = vi.fn<typeof globalThis.fetch>(async () => answer())
  return { fetch, client: createVoiceClient({ baseUrl: 'https://host/', fetch }) }
}

test.each([
  ['FORBIDDEN', 'No', Response.json({ error: { code: 'FORBIDDEN', message: 'No' } }, { status: 403 })],
  ['OVER', 'Later', Response.json({ errorCode: 'OVER', errorDescription: 'Later' }, { status: 429 })],
  ['REQUEST_FAILED', 'Voice command join failed (502)', new Response('<h1>Bad gateway</h1>', { status: 502 })],
])('a refusal is told as %s: %s', async (code, message, answer) => {
  const { client } = clientWith(() => answer)
  const { status } = answer
  await expect(client.join({ ...room, sessionId: 's' })).rejects.toMatchObject({ code, message, status })
})

test('a repeated write is a new request, and a read has no number', async () => {
  const { client, fetch } = clientWith(() => Response.json({ ...room, cleared: true }))
  await client.decline(room)
  await client.decline(room)
  await client.roomState(room).catch(() => {})
  const ids = fetch.mock.calls.map(([, init]) => JSON.parse(init?.body as string).requestId)
  expect(new Set(ids).size).toBe(3)
  expect(ids[2]).toBeUndefined()
  expect(fetch.mock.calls[0]?.[0]).toBe('https://host/orpc/voice/decline')
})

test('a failure of the network stays as it is', async () => {
  vi.stubGlobal('navigator', { onLine: true })
  const failure = new TypeError('Failed to fetch')
  const { client, fetch } = clientWith(() => Response.error())
  fetch.mockRejectedValue(failure)
  await expect(client.decline(room)).rejects.toBe(failure)
  vi.unstubAllGlobals()
})

test('a gateway’s refusal is a failure of the network: it puts nobody out of a call', async () => {
  vi.stubGlobal('navigator', { onLine: true })
  const { client } = clientWith(() => new Response('<h1>Blocked</h1>', { status: 403 }))
  await expect(client.sfuTracks(room)).rejects.toThrow('Failed to fetch')
  vi.unstubAllGlobals()
})

test('an answer that breaks the contract is a failure', async () => {
  const { client } = clientWith(() => Response.json({ ring: 'yes' }))
  await expect(client.roomState(room)).rejects.toThrow()
})
