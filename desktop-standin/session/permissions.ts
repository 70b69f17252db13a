import { originOf, toPage } from '../addresses.ts'
import type { Session as DevTools } from '../browser/devtools.ts'
import { desktop } from '../desktop.ts'
import type { WebContents } from '../windows/web-contents.ts'

type Handler<Name extends keyof Electron.Session> = Electron.Session[Name] extends (handler: infer Given) => void
  ? NonNullable<Given>
  : never
type Check = Handler<'setPermissionCheckHandler'>
type Request = Handler<'setPermissionRequestHandler'>
type Permission = Parameters<Check>[1]
type Screen = (
  request: Electron.DisplayMediaRequestHandlerHandlerRequest,
  callback: (streams: Electron.Streams | null) => void,
) => void

/** The application's answers; without a handler everything is granted, as in the real shell. */
export const permissionHandlers: { check?: Check | null; request?: Request | null; screen?: Screen | null } = {}

/** Tells the browser, before a page loads, what the application would grant it. */
export function applyPermissions(browser: DevTools, contents: WebContents, address: string): void {
  const origin = originOf(toPage(address))
  if (!origin.startsWith('http')) return // such as a data address: the browser grants it nothing
  for (const [permission, name] of Object.entries(BROWSER_NAMES) as [Permission, string][]) {
    const setting = checks(contents, permission, address) ? 'granted' : 'denied'
    browser.tell('Browser.setPermission', { origin, permission: { name }, setting })
  }
}

const BROWSER_NAMES: Partial<Record<Permission, string>> = {
  'clipboard-read': 'clipboard-read',
  'clipboard-sanitized-write': 'clipboard-write',
  geolocation: 'geolocation',
  notifications: 'notifications',
}

function checks(contents: WebContents, permission: Permission, requestingUrl: string): boolean {
  const { check } = permissionHandlers
  const details = { requestingUrl, isMainFrame: true }
  return !check || check(contents as never, permission, `${originOf(requestingUrl)}/`, details)
}

/** A page wants the camera, the microphone or the screen. */
export async function mayCapture(
  contents: WebContents,
  permission: Permission,
  mediaTypes: string[],
): Promise<boolean> {
  const { request } = permissionHandlers
  if (!request) return true
  const requestingUrl = contents.getURL()
  const details = { requestingUrl, securityOrigin: `${originOf(requestingUrl)}/`, isMainFrame: true, mediaTypes }
  return new Promise(answer => request(contents as never, permission, answer, details as never))
}

/** A page wants to share the screen: the application also says which source. */
export async function mayShareScreen(
  contents: WebContents,
  wanted: { video: boolean; audio: boolean },
): Promise<boolean> {
  const { screen } = permissionHandlers
  if (!screen || !(await mayCapture(contents, 'display-capture', []))) return false
  const request = {
    frame: contents.mainFrame as never,
    securityOrigin: `${originOf(contents.getURL())}/`,
    videoRequested: wanted.video,
    audioRequested: wanted.audio,
    userGesture: true,
  }
  return new Promise(answer => {
    screen(request, streams => {
      const { video } = streams ?? {}
      answer(desktop.sources.some(({ id }) => video && 'id' in video && video.id === id))
      if (wanted.video && streams && !streams.video) {
        throw new TypeError('Video was requested, but no video stream was provided')
      }
    })
  })
}
