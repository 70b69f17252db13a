import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createSfuClient } from './sfu-client.ts'

const page = vi.fn<typeof fetch>()
beforeEach(() => {
  page.mockReset()
  vi.stubGlobal('fetch', page)
})
afterEach(() => void vi.unstubAllGlobals())

function clientOf() {
  const onError = vi.fn()
  const onConnection = vi.fn()
  const server = { prefix: '/sfu', room: 'dm:c 1', iceServers: [] }
  const client = createSfuClient({ ...server, onConnection, onError, onState() {} })
  return { client, onConnection, onError }
}

test('a lost network is waited for', async () => {
  page.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  page.mockResolvedValueOnce(new Response(null, { status: 502 }))
  page.mockResolvedValue(Response.json({ sessionId: 's-1' }))
  const { client, onConnection, onError } = clientOf()
  await expect.poll(() => onConnection.mock.calls.length).toBe(1)
  expect(page.mock.calls.map(([address]) => address)).toEqual(Array(3).fill('/sfu/sessions/new?room=dm%3Ac%201'))
  expect(onError).not.toHaveBeenCalled()
  client.close()
})

test('a server that sends the page elsewhere is none', async () => {
  page.mockResolvedValue({ type: 'opaqueredirect', ok: false, status: 0 } as Response)
  const { client, onError } = clientOf()
  await expect.poll(() => onError.mock.calls.length).toBe(1)
  expect(page).toHaveBeenCalledOnce()
  client.close()
})

test('a track keeps its name over a new session, and one that the server refuses is given up', async () => {
  const answers: Record<string, unknown>[] = []
  page.mockImplementation(async (address, init) => {
    if ((address as string).includes('sessions/new')) return Response.json({ sessionId: `s-${answers.length + 1}` })
    answers.push(JSON.parse(init?.body as string))
    return answers.length === 1
      ? new Response(null, { status: 404 })
      : Response.json({ errorCode: 'full', errorDescription: 'No room left' })
  })
  const [track] = document.createElement('canvas').captureStream().getVideoTracks()
  if (!track) throw new Error('No track')
  const { client } = clientOf()
  const onError = vi.fn()
  client.push({ track, encoding: {}, onSent() {}, onError })
  await expect.poll(() => onError.mock.calls).toEqual([[expect.objectContaining({ message: 'No room left' })]])
  const [first, second] = answers.map(({ tracks }) => tracks)
  expect(second).toEqual(first)
  client.close()
})

test('who is gone keeps nobody else from being heard', async () => {
  const asked: string[][] = []
  page.mockImplementation(async (address, init) => {
    if ((address as string).includes('sessions/new')) return Response.json({ sessionId: 's-1' })
    const { tracks } = JSON.parse(init?.body as string) as { tracks: { sessionId: string }[] }
    const sessions = tracks.map(({ sessionId }) => sessionId)
    asked.push(sessions)
    return Response.json(sessions.includes('gone') ? { errorCode: 'not_found' } : {})
  })
  const { client } = clientOf()
  for (const sessionId of ['gone', 'ana', 'ben']) client.pull({ sessionId, trackName: 'mic' }, () => {})
  await expect.poll(() => asked.slice(0, 3)).toEqual([['gone', 'ana', 'ben'], ['ana', 'ben'], ['gone']])
  client.close()
})
