import { randomUUID } from 'node:crypto'
import { connect, type Socket } from 'node:net'
import { join } from 'node:path'
import { z } from '#core/zod.ts'
import type { DiscordActivity } from './activity-payload.ts'

const READY_WITHIN_MS = 10_000
const HANDSHAKE = 0
const FRAME = 1
const CLOSE = 2
const PING = 3
const PONG = 4

export type DiscordConnection = {
  /** Null shows nothing. */
  setActivity(activity: DiscordActivity | null): Promise<void>
  close(): void
}

/** Reaches the Discord that runs on this computer. Fails when there is none, or when it doesn't know the client id. */
export async function connectToDiscord(clientId: string, closed: () => void): Promise<DiscordConnection> {
  const socket = await openSocket()
  /** By the request's number; the greeting has the name of its event instead. */
  const replies = new Map<string, (failure?: string) => void>()
  const replyTo = (key: string) =>
    new Promise<void>((resolve, reject) =>
      replies.set(key, failure => (failure === undefined ? resolve() : reject(new Error(failure)))),
    )
  const send = (kind: number, message: unknown) => void socket.write(frame(kind, message))

  socket.on('error', () => {}) // `close` follows
  socket.once('close', () => {
    for (const reply of replies.values()) reply('Discord closed the connection')
  })
  readFrames(socket, (kind, message) => {
    if (kind === PING) return send(PONG, message)
    if (kind === CLOSE) return void socket.destroy()
    const { evt, nonce, data } = Message.parse(message)
    const key = nonce ?? evt ?? ''
    replies.get(key)?.(evt === 'ERROR' ? (data?.message ?? 'Discord refused') : undefined)
    replies.delete(key)
  })

  const tooLate = setTimeout(() => socket.destroy(), READY_WITHIN_MS)
  send(HANDSHAKE, { v: 1, client_id: clientId })
  await replyTo('READY').finally(() => clearTimeout(tooLate))
  socket.once('close', closed)

  return {
    setActivity(activity) {
      const nonce = randomUUID()
      send(FRAME, { cmd: 'SET_ACTIVITY', args: { pid: process.pid, activity: activity ?? undefined }, nonce })
      return replyTo(nonce)
    },
    close: () => void socket.destroy(),
  }
}

const Message = z.object({
  evt: z.string().nullish(),
  nonce: z.string().nullish(),
  data: z.object({ message: z.string().optional() }).nullish(),
})

/** Every frame says its kind and its length, four bytes each, before its JSON. */
function frame(kind: number, message: unknown): Buffer {
  const body = Buffer.from(JSON.stringify(message))
  const head = Buffer.alloc(8)
  head.writeUInt32LE(kind, 0)
  head.writeUInt32LE(body.length, 4)
  return Buffer.concat([head, body])
}

function readFrames(socket: Socket, take: (kind: number, message: unknown) => void): void {
  let rest = Buffer.alloc(0)
  socket.on('data', chunk => {
    rest = Buffer.concat([rest, Buffer.from(chunk)])
    while (rest.length >= 8 && rest.length >= 8 + rest.readUInt32LE(4)) {
      const end = 8 + rest.readUInt32LE(4)
      const [kind, body] = [rest.readUInt32LE(0), rest.toString('utf8', 8, end)]
      rest = rest.subarray(end)
      try {
        take(kind, JSON.parse(body))
      } catch {
        return void socket.destroy() // whatever this is, it isn't Discord
      }
    }
  })
}

/** Each Discord that runs takes the next free number. */
async function openSocket(): Promise<Socket> {
  for (const folder of folders()) {
    for (let number = 0; number < 10; number++) {
      const socket = await tryToConnect(join(folder, `discord-ipc-${number}`))
      if (socket) return socket
    }
  }
  throw new Error('Discord doesn’t run')
}

function folders(): string[] {
  if (process.platform === 'win32') return [String.raw`\\?\pipe`]
  const { XDG_RUNTIME_DIR, TMPDIR, TMP, TEMP } = process.env
  const folder = XDG_RUNTIME_DIR ?? TMPDIR ?? TMP ?? TEMP ?? '/tmp'
  const packaged = ['snap.discord', 'app/com.discordapp.Discord', 'app/com.discordapp.DiscordCanary']
  return process.platform === 'linux' ? [folder, ...packaged.map(name => join(folder, name))] : [folder]
}

const tryToConnect = (path: string) =>
  new Promise<Socket | undefined>(done => {
    const socket = connect(path)
    socket.once('connect', () => done(socket)).once('error', () => done(undefined))
  })
