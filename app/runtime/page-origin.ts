import { app } from 'electron'

/** A developer's build may take its pages from a server that reloads them on every change. */
const pageServer = app.isPackaged ? undefined : process.env.QUORVEX_PAGE_SERVER

export const PAGE_SCHEME = 'app'
export const SERVES_PAGES: boolean = !pageServer
export const PAGE_ORIGIN: string = pageServer ? new URL(pageServer).origin : `${PAGE_SCHEME}://app`

/** True for the application's own pages. */
export const isAppUrl = (url: string): boolean => hasOrigin(url, PAGE_ORIGIN)

export function hasOrigin(url: string, origin: string): boolean {
  if (!URL.canParse(url)) return false
  const [own, other] = [new URL(origin), new URL(url)]
  return other.protocol === own.protocol && other.host === own.host
}
