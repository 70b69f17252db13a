import { session, type Session } from 'electron'
import { isAppUrl } from './page-origin.ts'
import { pickScreen } from './screen-picker.ts'

type ScreenRequest = Parameters<NonNullable<Parameters<Session['setDisplayMediaRequestHandler']>[0]>>

/** Lets the application's own pages use what is listed, and nobody else anything. */
export function grantPermissions(permissions: readonly string[]): void {
  const { defaultSession } = session
  const isGranted = (permission: string, url: string) => permissions.includes(permission) && isAppUrl(url)
  // Most web APIs check before they ask.
  defaultSession.setPermissionCheckHandler((_contents, permission, origin) => isGranted(permission, origin))
  defaultSession.setPermissionRequestHandler((_contents, permission, answer, { requestingUrl }) =>
    answer(isGranted(permission, requestingUrl)),
  )
  defaultSession.setDisplayMediaRequestHandler((...request) => void shareScreen(...request))
}

async function shareScreen(...[{ frame }, answer]: ScreenRequest): Promise<void> {
  const picked = frame && isAppUrl(frame.url) ? await pickScreen() : undefined
  const sound = process.platform === 'win32' && ({ audio: 'loopback' } as const) // what the computer plays
  answer(picked?.status === 'picked' ? { video: picked.source, ...sound } : null)
}
