/** Lets the backend name a file that is saved. Without an address there is none. */
export function withNameParam(address: string, name: string): string {
  if (!address) return ''
  const url = new URL(address, location.href)
  url.searchParams.set('name', name)
  return url.href
}
