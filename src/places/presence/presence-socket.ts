import { isRecord } from '#core/json-schema.ts'
import { backendUrl } from '#src/backend/backend.ts'
import type { Stop } from '#src/lib/listeners.ts'

/** After so many tries in a row nobody goes on. */
const RETRY_SECONDS = [1, 2, 5, 15, 30]

type SocketHandlers = {
  readonly hear: (message: Readonly<Record<string, unknown>>) => void
  /** What was said before counts no more. */
  readonly lost: () => void
}

/** Keeps a presence room open. What is sent while it isn't is dropped. */
export function openPresenceSocket(roomKey: string, { hear, lost }: SocketHandlers) {
  const address = presenceAddress(roomKey)
  let socket = connect()
  let tries = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let stopped = false

  function connect(): WebSocket {
    const next = new WebSocket(address)
    next.addEventListener('open', () => {
      if (stopped) return next.close()
      tries = 0
      lost()
    })
    next.addEventListener('message', ({ data }) => {
      const message = stopped ? undefined : fromJson(data)
      if (isRecord(message)) hear(message)
    })
    next.addEventListener('close', () => {
      if (stopped) return
      lost()
      const wait = RETRY_SECONDS[tries++]
      if (wait !== undefined) timer = setTimeout(() => (socket = connect()), wait * 1000)
    })
    return next
  }

  const isOpen = () => socket.readyState === WebSocket.OPEN
  const stop: Stop = () => {
    stopped = true
    clearTimeout(timer)
    // One that is still connecting closes itself once it has opened.
    if (isOpen()) socket.close()
  }
  return {
    isOpen,
    send: (message: Readonly<Record<string, unknown>>) => socket.send(JSON.stringify(message)),
    stop,
  }
}

export function presenceAddress(roomKey: string): string {
  const address = new URL(backendUrl(`/presence/${encodeURIComponent(roomKey)}`), location.href)
  address.protocol = address.protocol === 'https:' ? 'wss:' : 'ws:'
  return address.href
}

function fromJson(text: unknown): unknown {
  try {
    return JSON.parse(String(text))
  } catch {
    return undefined // not ours
  }
}
