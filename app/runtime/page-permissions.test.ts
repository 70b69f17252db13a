import { session, type Session } from 'electron'
import { expect, test, vi } from 'vitest'
import { control } from '#standin'
import { PAGE_ORIGIN } from './page-origin.ts'
import { grantPermissions } from './page-permissions.ts'

type Handler<
  Name extends 'setPermissionCheckHandler' | 'setPermissionRequestHandler' | 'setDisplayMediaRequestHandler',
> = NonNullable<Parameters<Session[Name]>[0]>

const { defaultSession } = session
const check = vi.spyOn(defaultSession, 'setPermissionCheckHandler')
const request = vi.spyOn(defaultSession, 'setPermissionRequestHandler')
const capture = vi.spyOn(defaultSession, 'setDisplayMediaRequestHandler')
grantPermissions(['notifications'])

test.each([
  ['notifications', `${PAGE_ORIGIN}/`, true],
  ['notifications', 'https://other.site/', false],
  ['notifications', '', false],
  ['geolocation', `${PAGE_ORIGIN}/`, false],
] as const)('%s for "%s"', (permission, url, granted) => {
  const answer = vi.fn()
  const ask = request.mock.lastCall?.[0] as Handler<'setPermissionRequestHandler'>
  ask(null as never, permission, answer, { requestingUrl: url, isMainFrame: true })
  const checks = check.mock.lastCall?.[0] as Handler<'setPermissionCheckHandler'>
  expect([answer.mock.lastCall?.[0], checks(null, permission, url, {} as never)]).toEqual([granted, granted])
})

async function share(url: string, choose?: () => void) {
  const answer = vi.fn<(streams: Electron.Streams | null) => void>()
  const ask = capture.mock.lastCall?.[0] as Handler<'setDisplayMediaRequestHandler'>
  ask({ frame: { url } } as never, answer)
  if (choose) await vi.waitUntil(() => control.do.state().popup)
  choose?.()
  await vi.waitUntil(() => answer.mock.calls.length > 0)
  return answer.mock.lastCall?.[0]
}
const page = `${PAGE_ORIGIN}/main/index.html`

// On Windows the page also gets what the computer plays.
test.skipIf(process.platform === 'win32')('the person chooses what a page may see of the screen', async () => {
  expect(await share(page, () => control.do.popup('Notes'))).toEqual({ video: { id: 'window:1:0', name: 'Notes' } })
  expect(await share(page, () => control.do.popup())).toBeNull()
  expect(await share('https://other.site/')).toBeNull()
  control.do.set({ sources: [] })
  expect(await share(page)).toBeNull()

  vi.stubEnv('WAYLAND_DISPLAY', 'wayland-0') // there the system has asked
  control.do.set({ sources: [{ id: 'screen:1:0', name: 'Screen' }] })
  expect(await share(page)).toEqual({ video: { id: 'screen:1:0', name: 'Screen' } })
  vi.unstubAllEnvs()
})
