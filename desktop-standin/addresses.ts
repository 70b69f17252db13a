/** Where the application says that its pages are. */
export const APP = 'app://app'
/** Where they are here: an ordinary browser doesn't open other schemes. */
export const SERVED = 'http://app.localhost'

export const toPage = (address: string) => move(address, APP, SERVED)
export const fromPage = (address: string) => move(address, SERVED, APP)

function move(address: string, from: string, to: string): string {
  return address === from || address.startsWith(`${from}/`) ? to + address.slice(from.length) : address
}

/** The origin as Chromium has it, also for schemes that Node doesn't know. */
export function originOf(address: string): string {
  if (!URL.canParse(address)) return ''
  const { protocol, host } = new URL(address)
  return `${protocol}//${host}`
}
