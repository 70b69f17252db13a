import { findConnection, waitForConnection } from '#live/try-again.ts'
import { sessionSignal } from '#src/lib/session-scope.ts'
import { readReceived } from '#src/lib/received-json.ts'

const RETRY_MS = [1_000, 2_000, 5_000, 15_000, 30_000]
/** After so many tries in a row it waits until there is new hope. No timer can be longer. */
const UNTIL_TOLD_MS = 2 ** 31 - 1

type Message = Readonly<Record<string, unknown>>
type SocketHandlers = {
  readonly onOpen?: () => void
  readonly onMessage: (message: unknown) => void
  /** Gets the code with which the connection ended. */
  readonly onLost: (code: number) => void
}

export type JsonSocket = {
  /** What is sent while there is no connection is dropped. */
  readonly send: (message: Message) => void
  readonly isOpen: () => boolean
  /** Says one last thing first, if there is any. */
  readonly close: (last?: Message) => void
}

/** A web address, or a path of this page, as that of a socket. */
export function socketAddress(address: string): string {
  const url = new URL(address, location.href)
  url.protocol = url.protocol === 'https:' ? 'wss:' : 'ws:'
  return url.href
}

/** Stays connected until it is closed, or the session ends. */
export function openJsonSocket(address: string, { onOpen, onMessage, onLost }: SocketHandlers): JsonSocket {
  let socket: WebSocket | undefined
  let tries = 0
  const left = new AbortController()
  let end: ((socket: WebSocket) => void) | undefined

  const connect = () => {
    const askedAt = Date.now()
    const next = new WebSocket(address)
    socket = next
    next.addEventListener('open', () => {
      if (end) return end(next)
      tries = 0
      findConnection()
      onOpen?.()
    })
    next.addEventListener('message', ({ data }) => {
      const message = end ? undefined : readReceived(String(data))
      if (message !== undefined) onMessage(message)
    })
    next.addEventListener('close', ({ code }) => {
      if (end) return
      socket = undefined
      onLost(code)
      void connectLater(askedAt)
    })
  }
  const connectLater = async (askedAt: number) => {
    const isBack = await waitForConnection(RETRY_MS[tries++] ?? UNTIL_TOLD_MS, askedAt, left.signal)
    if (left.signal.aborted) return
    if (isBack) tries = 0
    connect()
  }
  connect()

  const isOpen = () => socket?.readyState === WebSocket.OPEN
  const close: JsonSocket['close'] = last => {
    if (end) return
    left.abort()
    end = open => {
      if (last) open.send(JSON.stringify(last))
      open.close()
    }
    // One that is still connecting leaves as soon as it is there.
    if (socket && isOpen()) end(socket)
  }
  sessionSignal().addEventListener('abort', () => close(), { signal: left.signal })
  return {
    isOpen,
    send: message => {
      if (isOpen()) socket?.send(JSON.stringify(message))
    },
    close,
  }
}
