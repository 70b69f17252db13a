import { ask, open, send, show } from './desktop.ts'
import { parseDeepLink } from './runtime/deep-links.ts'
import type { DesktopSession } from './session.ts'
import type { AppContext } from './stores/stores.ts'

/** The scheme of the links that open the application. */
export const LINK_SCHEME = 'quorvex'

/** What a link of the application's own asks for. */
export type AppLink =
  | { readonly to: 'window' }
  | { readonly to: 'settings'; readonly page: string }
  | { readonly to: 'path'; readonly path: string }
  /** The browser comes back with a one-time token, and with the state that went along to it. */
  | { readonly to: 'sign-in'; readonly token: string; readonly state: string }

/** Nothing for any other text. */
export function readAppLink(text: string): AppLink | undefined {
  const url = parseDeepLink(text, LINK_SCHEME)
  if (!url) return undefined
  const { host, pathname, search, searchParams } = url
  switch (host) {
    case 'signed-in':
      return { to: 'sign-in', token: searchParams.get('token') ?? '', state: searchParams.get('app') ?? '' }
    case 'github-connected':
      return { to: 'window' }
    case 'settings':
      return { to: 'settings', page: pathname.slice(1) || 'profile' }
    default:
      return { to: 'path', path: `/${host}${pathname}${search}`.replace(/\/+$/, '') || '/' }
  }
}

/** Does what the link asks for; any other text is ignored. */
export async function openAppLink(
  context: AppContext,
  { finishBrowserSignIn }: Pick<DesktopSession, 'finishBrowserSignIn'>,
  text: string,
): Promise<void> {
  const link = readAppLink(text)
  switch (link?.to) {
    case 'window':
      return show(context)
    case 'settings':
      return ask(context, { type: 'settings', page: link.page })
    case 'path':
      return open(context, link.path)
    case 'sign-in': {
      // When it fails, the page stays where one signs in.
      const isSignedIn = await finishBrowserSignIn(link.token, link.state).catch(() => false)
      if (isSignedIn) send(context, { type: 'signed-in' })
    }
  }
}
