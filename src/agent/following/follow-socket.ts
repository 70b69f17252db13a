import { type JsonSocket, openJsonSocket, socketAddress } from '#src/backend/json-socket.ts'

let addressOf = (path: string) => path

/** Says how a path of the backend becomes a full address. */
export function setFollowUrl(toAddress: (path: string) => string): void {
  addressOf = toAddress
}

const followSocketUrl = (target: string, query?: URLSearchParams): string =>
  socketAddress(addressOf(`/follow/${encodeURIComponent(target)}${query ? `?${query}` : ''}`))

/** Stays connected until it is closed. */
export const openFollowSocket = (
  target: string,
  query: URLSearchParams | undefined,
  handlers: Parameters<typeof openJsonSocket>[1],
): JsonSocket => openJsonSocket(followSocketUrl(target, query), handlers)
