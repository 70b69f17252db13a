import { backendAddress } from '#src/backend/backend-address.ts'

const SEGMENT = /^[\w.-]+$/
const SEARCHED = ['thread', 'message'] as const

/**
 * The path that a link to a channel stands for, to one of its threads or to a message there. Nothing for any other link.
 * Links are copied as addresses of the web, which also lead those here who have no application.
 */
export function appLinkToRoute(link: string): string | undefined {
  const path = pathOf(link)
  const url = path === undefined ? null : URL.parse(path, 'quorvex://app')
  const [, first, ...ids] = url?.pathname.split('/') ?? []
  if (!url || first !== 'channels' || ids.length !== 2 || !ids.every(id => SEGMENT.test(id))) return undefined
  const search = new URLSearchParams()
  for (const name of SEARCHED) {
    const id = url.searchParams.get(name)
    if (id && !SEGMENT.test(id)) return undefined
    if (id) search.set(name, id)
  }
  return `/channels/${ids.join('/')}${search.size > 0 ? `?${search}` : ''}`
}

/** What follows the application's own scheme, or the service's address of its pages. */
function pathOf(link: string): string | undefined {
  const url = URL.parse(link)
  if (!url || url.username || url.password) return undefined
  if (url.protocol === 'quorvex:') return `/${url.host}${url.pathname}${url.search}`
  const home = URL.parse(backendAddress('/web/'))
  const isHome = home !== null && url.origin === home.origin && url.pathname.startsWith(home.pathname)
  return isHome ? `/${url.pathname.slice(home.pathname.length)}${url.search}` : undefined
}
