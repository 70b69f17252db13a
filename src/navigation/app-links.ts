/** A link of the application's own scheme. */
export type AppLink =
  | { readonly kind: 'route'; readonly href: string }
  | { readonly kind: 'settings'; readonly page: string }

export const APP_SCHEME = 'quorvex://'

/** Where a link leads; nowhere when it isn't one of the application's. */
export function parseAppLink(link: string): AppLink | undefined {
  if (!link.startsWith(APP_SCHEME)) return undefined
  const rest = link.slice(APP_SCHEME.length)
  if (rest === 'settings' || rest.startsWith('settings/')) {
    const [page] = rest.replace(/^settings\/*/, '').split(/[/?#]/, 1)
    return { kind: 'settings', page: page || 'profile' }
  }
  const url = URL.parse(link)
  if (!url || url.username || url.password) return undefined
  const path = (url.host + url.pathname).replace(/^[/\\]+|\/+$/g, '') // two slashes at the start would name another host
  return { kind: 'route', href: `/${path}${url.search}` }
}

/** A link that others can follow to a place: on the web to this very page, else to what `makeHref` makes of the path. */
export function appLinkHref(
  path: string,
  search: Readonly<Record<string, string | undefined>> = {},
  makeHref: (path: string) => string = href => href,
): string {
  const given = Object.entries(search).filter((entry): entry is [string, string] => Boolean(entry[1]))
  const query = given.length > 0 ? `?${new URLSearchParams(given)}` : ''
  const href = `/web${path.startsWith('/') ? path : `/${path}`}${query}`
  return isOnWeb() ? location.origin + href : makeHref(href)
}

/** A browser got the page from the backend, which serves it under /web. */
export const isOnWeb = ({ protocol, pathname }: Pick<Location, 'protocol' | 'pathname'> = location): boolean =>
  /^https?:$/.test(protocol) && /^\/web(\/|$)/.test(pathname)
