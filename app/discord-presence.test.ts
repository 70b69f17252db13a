import { mkdtemp } from 'node:fs/promises'
import { createServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createDiscordPresence } from './discord-presence.ts'

const folder = await mkdtemp(join(tmpdir(), 'discord-'))
vi.stubEnv('XDG_RUNTIME_DIR', folder)

const frame = (message: unknown) => {
  const body = Buffer.from(JSON.stringify(message))
  return Buffer.concat([Buffer.from(new Uint32Array([1, body.length]).buffer), body])
}

/** Discord as far as its socket goes. Keeps what it was asked to show, and when. */
async function startDiscord() {
  const shown: unknown[] = []
  const times: number[] = []
  let friend: Socket | undefined
  const server = createServer(socket => {
    friend = socket
    socket.on('error', () => {})
    socket.on('data', data => {
      const { client_id: clientId, args, nonce } = JSON.parse(data.toString('utf8', 8))
      if (!clientId) {
        shown.push(args.activity?.details ?? null)
        times.push(performance.now())
      }
      socket.write(frame(clientId ? { evt: 'READY' } : { nonce }))
    })
  })
  await new Promise<void>(done => server.listen(join(folder, 'discord-ipc-0'), done))
  const stop = () => {
    friend?.destroy()
    return new Promise(done => server.close(done))
  }
  onTestFinished(() => void stop())
  return { shown, times, stop }
}

/** Lets time pass, a tenth of a second in a few turns of the sockets. */
async function until(holds: () => boolean) {
  for (let turns = 1; turns < 5000 && !holds(); turns++) {
    if (turns % 5 === 0) vi.advanceTimersByTime(100)
    await new Promise(done => setImmediate(done))
  }
  expect(holds()).toBe(true)
}

const inviteFor = vi.fn(async (): Promise<string | undefined> => undefined)
const text = (channel: string) => ({ kind: 'text', server: 'Garden club', channel, serverId: 's', since: 1 }) as const
let presence: ReturnType<typeof createDiscordPresence>

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] })
  presence = createDiscordPresence({ clientId: '1', backend: 'https://backend.example', inviteFor })
})
afterEach(() => {
  presence.stop()
  vi.useRealTimers()
})

test('a burst of changes ends in one, four seconds after the last that Discord heard', async () => {
  const { shown, times } = await startDiscord()
  presence.showOnDiscord(text('a'), false)
  await until(() => shown.length === 1)
  vi.setSystemTime(0) // somebody sets the clock right
  for (const name of ['b', 'c', 'd']) presence.showOnDiscord(text(name), false)
  await until(() => shown.length === 2)
  presence.showOnDiscord(null, false)
  await until(() => shown.length === 3)

  expect(shown).toEqual(['Chatting in #a', 'Chatting in #d', null])
  const [first = 0, second = 0] = times
  expect(second - first).toBeGreaterThan(3500) // what it hears has been on its way
  expect(inviteFor).not.toHaveBeenCalled()
})

test('Discord may start later, and start again', async () => {
  presence.showOnDiscord(text('a'), false)
  for (const _ of ['later', 'again']) {
    await until(() => vi.getTimerCount() === 1)
    const { shown, stop } = await startDiscord()
    await until(() => shown.length === 1)
    await stop()
  }
})

test('a change during the search for an invite takes the place of the old one', async () => {
  const { shown } = await startDiscord()
  let answer = (_invite?: string) => {}
  inviteFor.mockImplementationOnce(() => new Promise(resolve => (answer = resolve)))
  presence.showOnDiscord(text('a'), true)
  await until(() => inviteFor.mock.calls.length === 1)
  presence.showOnDiscord(text('b'), true)
  answer()
  await new Promise(done => setImmediate(done))
  presence.showOnDiscord(text('a'), true)
  await until(() => shown.length === 1)
  expect(shown).toEqual(['Chatting in #a'])
})
