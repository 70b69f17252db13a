import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { botSetupSessionPort, coordinatorSessionPort, restartCoordinator, threadSessionPort } from './session-ports.ts'

let calls: [command: string, body: Record<string, unknown>][]
let refusals: Record<string, object>

beforeEach(() => {
  calls = []
  refusals = {}
  vi.stubGlobal('fetch', async (url: string, { body }: { readonly body: string }) => {
    const command = url.replace('/orpc/session/', '')
    calls.push([command, JSON.parse(body)])
    const refusal = refusals[command]
    delete refusals[command]
    return Response.json(refusal ?? {}, { status: refusal ? 400 : 200 })
  })
})
afterEach(() => void vi.unstubAllGlobals())

const commands = () => calls.map(([command]) => command)
const file = { key: 'k', name: 'a.txt', type: 'text/plain', size: 3 }

test('a thread gets a message, and its files by their keys', async () => {
  const port = threadSessionPort('t/1', 'p1')
  expect(port).toBe(threadSessionPort('t/1', 'p1'))
  expect(port.stream).toEqual({ url: '/streams/session/t%2F1', key: 'session:t/1' })
  await port.send('Hi', 'm1', [])
  await port.send('Hi', 'm2', [file])
  const message = { threadId: 't/1', text: 'Hi' }
  expect(calls).toEqual([
    ['send', { ...message, messageId: 'm1' }],
    ['send', { ...message, messageId: 'm2', projectId: 'p1', files: [{ key: 'k', name: 'a.txt' }] }],
  ])
})

test('a coordinator is started by the first message, and again after a failed one', async () => {
  const send = () => coordinatorSessionPort('p1').send('Hi', 'm1', [])
  await send()
  await send()
  refusals.send = { message: 'Full' }
  await expect(send()).rejects.toThrow('The message didn’t go out.')
  await send()
  expect(commands()).toEqual(['start', 'send', 'send', 'send', 'start', 'send'])
})

test('a web page that comes in place of an answer is none: the same is asked again', async () => {
  const signIn = () =>
    new Response('<html>\nSign in\n</html>\n', { headers: { 'content-type': 'text/html; charset=utf-8' } })
  const fetch = vi.fn<() => Promise<Response>>(async () => new Response('{}\n'))
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal('fetch', fetch.mockResolvedValueOnce(signIn()))
  await threadSessionPort('t2', 'p1').send('Hi', 'm1', [])
  expect(fetch).toHaveBeenCalledTimes(2)
  fetch.mockResolvedValueOnce(signIn())
  const lines = await coordinatorSessionPort('p2').follow(0, new AbortController().signal)
  expect(await new Response(lines).text()).toBe('{}\n')
})

test('the setup of a bot says why it can’t start', async () => {
  const editing = { id: 'b1', name: 'Tide' }
  const port = botSetupSessionPort({ id: 's1', placeId: 'channel:c1', editing })
  refusals.start = { error: { message: 'No bots are left' } }
  await expect(port.send('Hi', 'm1', [])).rejects.toThrow('No bots are left')
  refusals.start = {}
  await expect(port.send('Hi', 'm1', [])).rejects.toThrow('Couldn’t start bot setup.')
  await port.send('Hi', 'm1', [file])
  const setup = { id: 's1', placeId: 'channel:c1' }
  expect(calls.slice(2)).toEqual([
    ['start', { setup: { ...setup, editing } }],
    ['send', { setup, text: 'Hi', messageId: 'm1' }],
  ])
})

test('each restart is a message of its own', async () => {
  await restartCoordinator('p1')
  await restartCoordinator('p1')
  const ids = calls.map(([, { messageId }]) => messageId)
  expect(new Set(ids).size).toBe(2)
  expect(ids[0]).toMatch(/^restart:p1:/)
})
