import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type RawData, type WebSocket } from 'ws'
import type { z } from '#core/zod.ts'
import type { Faults } from './faults.ts'
import { whoAsks } from './serve.ts'
import type { Store } from './store.ts'

/** Where a conversation takes place, and who came. */
export type Entrance = { readonly room: string; readonly query: URLSearchParams; readonly userId: string | undefined }

/** Conversations by the beginning of their path, such as `/presence/`. */
export type Conversations = Readonly<Record<string, (socket: WebSocket, entrance: Entrance) => void>>

export type Upgrade = (request: IncomingMessage, connection: Duplex, head: Buffer) => void

const MAX_FRAME_BYTES = 16 * 1024 * 1024
/** Closes a conversation in which somebody may not be. */
export const FORBIDDEN = 4003

/** Each goes on for no longer than the session that began it. */
export function answerSockets(
  store: Store,
  conversations: Conversations,
  personOf: (token: string | undefined) => string | undefined,
  faults: Faults,
): Upgrade {
  const server = new WebSocketServer({ noServer: true, maxPayload: MAX_FRAME_BYTES })
  return (request, connection, head) => {
    const { url, token } = whoAsks(request)
    const [, path = '', name = ''] = /^(\/\w+\/)([^/]+)$/.exec(url.pathname) ?? []
    const begin = conversations[path]
    if (!begin || faults.take(url.pathname)) return void connection.destroy()
    const room = decodeURIComponent(name)
    server.handleUpgrade(request, connection, head, socket => {
      socket.on('error', () => {}) // a connection that breaks is closed, which is told
      const userId = personOf(token)
      const check = () => {
        if (personOf(token) !== userId) socket.close(FORBIDDEN)
      }
      const stops = ['sessions', 'accounts'].map(table => store.onWrite(table, check))
      socket.on('close', () => {
        for (const stop of stops) stop()
      })
      begin(socket, { room, query: url.searchParams, userId })
    })
  }
}

/**
 * Lets somebody stay in a conversation for as long as they may be there. What changes the rights of people is told on
 * their own streams. Answers whether they may come in.
 */
export function admit(store: Store, socket: WebSocket, people: readonly string[], may: () => boolean): boolean {
  if (!may()) {
    socket.close(FORBIDDEN)
    return false
  }
  const ask = () => {
    if (!may()) socket.close(FORBIDDEN)
  }
  const stops = people.map(id => store.onWrite(`/streams/user/${encodeURIComponent(id)}`, ask))
  socket.on('close', () => {
    for (const stop of stops) stop()
  })
  return true
}

export const tell = (socket: WebSocket, message: object) => socket.send(JSON.stringify(message))

/** Hears the messages that fit. Others are ignored, as pages ignore them. */
export function hear<S extends z.ZodType>(socket: WebSocket, schema: S, listener: (message: z.output<S>) => void) {
  socket.on('message', data => {
    try {
      const message = schema.safeParse(parse(data))
      if (message.success) listener(message.data)
    } catch (error) {
      console.error('A socket’s message failed:', error)
    }
  })
}

function parse(data: RawData): unknown {
  try {
    return Buffer.isBuffer(data) ? JSON.parse(data.toString()) : undefined
  } catch {
    return undefined
  }
}
