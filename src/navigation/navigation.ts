import { useCallback, type MouseEvent } from 'react'
import { useLocation, useRouter } from '@tanstack/react-router'
import { APP_SCHEME, parseAppLink } from './app-links.ts'
import { openSettings } from './settings-location.ts'

type Router = { navigate(target: { readonly href: string; readonly replace?: boolean }): unknown }
type NavigateOptions = {
  /** Leaves no step back to where the person is now. */
  readonly replace?: boolean
}

/** An address with a scheme or a host leads out of the application. Browsers read `\` as `/`. */
const LEADS_OUT = /^(?:[a-z][a-z\d+.-]*:|[/\\]{2})/i

/** Follows a path or a link of the application's own scheme. Any other address is refused. */
export function navigateTo(router: Router, href: string, { replace }: NavigateOptions = {}): void {
  if (href.startsWith(APP_SCHEME)) {
    const link = parseAppLink(href)
    if (link?.kind === 'settings') openSettings(link.page)
    if (link?.kind === 'route') void router.navigate({ href: link.href })
    return
  }
  const path = href.trim()
  if (LEADS_OUT.test(path)) return
  void router.navigate({ href: path.startsWith('/') ? path : `/${path}`, replace })
}

export type NavigateTo = (href: string, options?: NavigateOptions) => void

export function useNavigateTo(): NavigateTo {
  const router = useRouter()
  return useCallback((href, options) => navigateTo(router, href, options), [router])
}

export const usePathname = (): string => useLocation({ select: ({ pathname }) => pathname })

export type RouteIds = {
  /** A server, or "dms" for the direct chats. */
  readonly sid?: string
  /** A channel, a direct chat, or one of the server's own pages. */
  readonly cid?: string
}

export const useRouteIds = (): RouteIds => routeIdsOf(usePathname())

export function routeIdsOf(pathname: string): RouteIds {
  const [, area, sid, cid] = pathname.split('/')
  if (area !== 'channels' || !sid) return {}
  return { sid, ...(cid && { cid }) }
}

/** Whether a click on a link means to go there now. Others open windows or tabs, and are the browser's. */
export const isPlainClick = (event: MouseEvent | globalThis.MouseEvent): boolean =>
  !event.defaultPrevented && event.button === 0 && !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey)
