/** Where the pages are here: an ordinary browser doesn't open other schemes than its own. */
export const SERVED = 'http://app.localhost'

/** `app://app/…` is where the application says that its pages are; `preview` is its other host. */
export const toPage = (address: string) => address.replace(/^app:\/\/(app|preview)(?=\/|$)/, 'http://$1.localhost')
export const fromPage = (address: string) => address.replace(/^http:\/\/(app|preview)\.localhost(?=\/|$)/, 'app://$1')
/** The addresses that a page's policy names, as this browser knows them. */
export const policyForPage = (policy: string) => policy.replace(/app:\/\/(app|preview)\b/g, 'http://$1.localhost')

/** The origin as Chromium has it, also for schemes that Node doesn't know. */
export function originOf(address: string): string {
  if (!URL.canParse(address)) return ''
  const { protocol, host } = new URL(address)
  return `${protocol}//${host}`
}
