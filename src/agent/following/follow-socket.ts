import type { Stop } from '#src/lib/listeners.ts'

/** After so many tries in a row it waits until the person or the network is back. */
const RETRY_MS = [1_000, 2_000, 5_000, 15_000, 30_000]

type Message = { readonly type: string; readonly [field: string]: unknown }
type SocketHandlers = {
  readonly onOpen?: () => void
  readonly onMessage: (message: unknown) => void
  /** Gets the code with which the connection ended. */
  readonly onLost: (code: number) => void
}

export type FollowSocket = {
  /** What is sent while there is no connection is dropped. */
  readonly send: (message: Message) => void
  readonly isOpen: () => boolean
  /** Says one last thing first, if there is any. */
  readonly close: (last?: Message) => void
}

let addressOf = (path: string) => path

/** Takes what makes a full address of a path of the backend. */
export function setFollowUrl(toAddress: (path: string) => string): void {
  addressOf = toAddress
}

export function followSocketUrl(target: string, query?: URLSearchParams): string {
  const path = `/follow/${encodeURIComponent(target)}${query ? `?${query}` : ''}`
  const address = new URL(addressOf(path), location.href)
  address.protocol = address.protocol === 'https:' ? 'wss:' : 'ws:'
  return address.href
}

/** Stays connected until it is closed. */
export function openFollowSocket(target: string, query: URLSearchParams | undefined, handlers: SocketHandlers) {
  let socket: WebSocket | undefined
  let tries = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let end: ((socket: WebSocket) => void) | undefined

  const connect = () => {
    timer = undefined
    const next = new WebSocket(followSocketUrl(target, query))
    socket = next
    next.addEventListener('open', () => {
      if (end) return end(next)
      tries = 0
      handlers.onOpen?.()
    })
    next.addEventListener('message', ({ data }) => {
      const message = end ? undefined : fromJson(data)
      if (message !== undefined) handlers.onMessage(message)
    })
    next.addEventListener('close', ({ code }) => {
      if (end) return
      socket = undefined
      handlers.onLost(code)
      const wait = end ? undefined : RETRY_MS[tries++]
      if (wait !== undefined) timer = setTimeout(connect, wait)
    })
  }
  const stopWaking = onReturn(() => {
    if (socket || timer !== undefined) return
    tries = 0
    connect()
  })
  connect()

  const isOpen = () => socket?.readyState === WebSocket.OPEN
  const result: FollowSocket = {
    isOpen,
    send: message => {
      if (isOpen()) socket?.send(JSON.stringify(message))
    },
    close: last => {
      if (end) return
      clearTimeout(timer)
      stopWaking()
      end = open => {
        if (last) open.send(JSON.stringify(last))
        open.close()
      }
      // One that is still connecting leaves as soon as it is there.
      if (socket && isOpen()) end(socket)
    },
  }
  return result
}

/** Calls when the network is back, or the person. */
function onReturn(call: () => void): Stop {
  window.addEventListener('online', call)
  window.addEventListener('focus', call)
  return () => {
    window.removeEventListener('online', call)
    window.removeEventListener('focus', call)
  }
}

function fromJson(text: unknown): unknown {
  try {
    return JSON.parse(String(text))
  } catch {
    return undefined // not ours
  }
}
