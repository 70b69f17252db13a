import { joinBackendPath } from './join-backend-path.ts'

let base = ''

/** Follows the session's address. */
export function setBackendBase(address: string) {
  base = address.replace(/\/$/, '')
}

export const backendAddress = (path: string, from = base): string => joinBackendPath(from, path)

export const serverPlaceId = (serverId: string): string => `server:${serverId}`
