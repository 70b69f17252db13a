import type { FollowPlace } from '#src/agent/following/follow-messages.ts'
import { placeRefOf } from '#src/navigation/place-ref.ts'

// What followers learn of an address, and what may lead them on.

const PRIVATE: FollowPlace = { kind: 'private' }

/** Browsers have the application below `/web`. Nothing for what is no address. */
function readAddress(address: string) {
  if (!URL.canParse(address, 'http://page')) return undefined
  const { pathname, searchParams } = new URL(address, 'http://page')
  return { path: pathname.replace(/^\/web(?=\/|$)/, '') || '/', search: searchParams }
}

/** The address for followers, without what holds for this window only. */
export function followedPath(address: string): string {
  const { path, search } = readAddress(address) ?? { path: '/', search: new URLSearchParams() }
  search.delete('ff')
  return search.size > 0 ? `${path}?${search}` : path
}

/** Only places that others have too are shared: no settings of the person's own, no list of their chats. */
export function placeOfFollowUrl(address: string): FollowPlace {
  const { path, search } = readAddress(address) ?? {}
  const settings = search?.get('settings')
  if (path === undefined || (typeof settings === 'string' && !settings.startsWith('server'))) return PRIVATE
  const [, sid, cid] = /^\/channels\/([^/]+)(?:\/([^/]*))?$/.exec(path) ?? []
  try {
    if (!sid) return PRIVATE
    const serverId = decodeURIComponent(sid)
    if (cid) return placeRefOf(serverId, decodeURIComponent(cid))
    return serverId === 'dms' ? PRIVATE : { kind: 'server', serverId }
  } catch {
    return PRIVATE // a broken escape leads nowhere
  }
}
