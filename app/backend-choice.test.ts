import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app } from 'electron'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { BACKENDS, chooseBackend, debuggingPortOf, labelOf, markOf, profileSuffix } from './backend-choice.ts'

const built = BACKENDS.production.url
const folder = mkdtempSync(join(tmpdir(), 'backend-'))
afterAll(() => rmSync(folder, { recursive: true }))
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

test.each([
  [
    { packaged: true, env: 'http://here' },
    { url: built, source: 'built', name: 'production' },
  ],
  [
    { flag: 'production', env: 'http://here' },
    { url: built, source: 'flag', name: 'production' },
  ],
  [
    { flag: 'nowhere', env: ' http://127.0.0.1:8080/ ' },
    { url: 'http://127.0.0.1:8080', source: 'env' },
  ],
  [
    { flag: 'http://', env: '', saved: 'production' },
    { url: built, source: 'saved', name: 'production' },
  ],
  [{ env: 'constructor' }, { url: BACKENDS.dev.url, source: 'default', name: 'dev' }],
])('%o', (candidates, choice) => {
  expect(chooseBackend({ packaged: false, built, ...candidates })).toEqual(choice)
})

test('an address of one’s own names its profile and its marks', () => {
  const choice = chooseBackend({ packaged: false, built, env: 'http://127.0.0.1:8080' })
  expect([profileSuffix(choice), labelOf(choice)]).toEqual([' Dev 127.0.0.1_8080', '127.0.0.1:8080'])
  expect(markOf(chooseBackend({ packaged: false, built, env: 'https://try.it' }))).toBe('TRY.IT')
})

test.each([
  ['', 9418],
  ['0', 0],
  ['9000', 9000],
  ['70000', 9418],
  ['ninety', 9418],
])('debugging port %j', (setting, port) => {
  const dev = chooseBackend({ packaged: false, built })
  expect(debuggingPortOf(dev, false, setting)).toBe(port)
  expect(debuggingPortOf(dev, true, setting)).toBe(0)
})

test('switching remembers the backend and starts again', async () => {
  app.setPath('appData', join(folder, 'settings'))
  vi.stubEnv('QUORVEX_BACKEND_URL', '')
  const exit = vi.spyOn(app, 'exit').mockReturnValue()
  const relaunch = vi.spyOn(app, 'relaunch').mockReturnValue()
  const { backendName, backendTitle, switchBackend } = await import('./backend.ts')
  expect(backendTitle('Inbox')).toBe('Inbox · Dev copy · port 9418')

  switchBackend(backendName ?? 'dev')
  expect(exit).not.toHaveBeenCalled()

  switchBackend('production')
  expect(relaunch.mock.lastCall?.[0]?.args?.at(-1)).toBe('--quorvex-backend=production')
  expect(exit).toHaveBeenLastCalledWith(0)
  const saved = readFileSync(join(folder, 'settings/harborloom Dev backend.json'), 'utf8')
  expect(saved).toBe('{"backend":"production"}\n')

  vi.stubEnv('QUORVEX_DEV_SUPERVISED', '1')
  switchBackend('production')
  expect(exit).toHaveBeenLastCalledWith(75)

  vi.resetModules()
  expect((await import('./backend.ts')).backendTitle('Inbox')).toBe('Inbox · Production (live data)')
})
