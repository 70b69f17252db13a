/** An address without a host lies on the page's own origin. */
export function resolveStreamUrl(baseUrl: string | (() => string), path: string): string {
  const base = typeof baseUrl === 'function' ? baseUrl() : baseUrl
  const address = base.replace(/\/$/, '') + path
  if (/^https?:\/\//i.test(address)) return address
  // The main process has no page, and a sandboxed page the origin "null".
  const origin = globalThis.location?.origin
  return origin && origin !== 'null' ? new URL(address, origin).href : address
}
