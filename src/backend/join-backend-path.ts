/** A path on the backend becomes an address; a complete address stays as it is. */
export const joinBackendPath = (base: string, path: string): string =>
  path === '' || path.startsWith('/') ? base + path : path
