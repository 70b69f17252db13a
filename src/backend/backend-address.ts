let base = ''

/** Follows the session's address. */
export function setBackendBase(address: string) {
  base = address.replace(/\/$/, '')
}

export const backendAddress = (path: string, from = base): string => joinBackendPath(from, path)

/** A path on the backend becomes an address; a complete address stays as it is. */
export const joinBackendPath = (from: string, path: string): string =>
  path === '' || path.startsWith('/') ? from + path : path

export const serverPlaceId = (serverId: string): string => `server:${serverId}`
