import { type JsonSocket, openJsonSocket, socketAddress } from '#src/lib/json-socket.ts'

let addressOf = (path: string) => path

/** Takes what makes a full address of a path of the backend. */
export function setFollowUrl(toAddress: (path: string) => string): void {
  addressOf = toAddress
}

const followSocketUrl = (target: string, query?: URLSearchParams): string =>
  socketAddress(addressOf(`/follow/${encodeURIComponent(target)}${query ? `?${query}` : ''}`))

/** Stays connected until it is closed. One that has given up begins anew when the network is back, or the person. */
export function openFollowSocket(
  target: string,
  query: URLSearchParams | undefined,
  handlers: Parameters<typeof openJsonSocket>[1],
): Pick<JsonSocket, 'send' | 'isOpen' | 'close'> {
  const { wake, close, ...socket } = openJsonSocket(followSocketUrl(target, query), handlers)
  window.addEventListener('online', wake)
  window.addEventListener('focus', wake)
  return {
    ...socket,
    close: last => {
      window.removeEventListener('online', wake)
      window.removeEventListener('focus', wake)
      close(last)
    },
  }
}
