import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app } from 'electron'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { control } from '#standin'
import type { PlatformUpdater, UpdaterListener } from './platform-updater.ts'

/** What an installed Debian package of version 2.0.0-beta.1 looks like to its updater. */
const root = mkdtempSync(join(tmpdir(), 'package-updater-'))
const published = new Map<string, string | Buffer>()
const server = createServer(({ url = '' }, answer) => {
  const file = published.get(new URL(url, 'http://feed').pathname)
  answer.writeHead(file ? 200 : 404).end(file)
})

const listener = { downloading: vi.fn(), upToDate: vi.fn(), downloaded: vi.fn(), failed: vi.fn() }
let updater: PlatformUpdater | undefined

beforeAll(async () => {
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  writeFileSync(join(root, 'package-type'), 'deb')
  writeFileSync(
    join(root, 'app-update.yml'),
    `provider: generic\nurl: http://127.0.0.1:${port}\nupdaterCacheDirName: cache`,
  )
  vi.stubEnv('XDG_CACHE_HOME', root)
  Object.assign(process, { resourcesPath: root })
  Object.assign(app, { isPackaged: true, getVersion: () => '2.0.0-beta.1' })
  control.do.ready()
  const { packageUpdater } = await import('./package-updater.ts')
  updater = packageUpdater(listener satisfies UpdaterListener)
})
beforeEach(() => vi.clearAllMocks())
afterAll(() => {
  server.close()
  rmSync(root, { recursive: true })
})

function publish(channel: string, version: string) {
  const file = Buffer.from(`package ${version}`)
  const sha512 = createHash('sha512').update(file).digest('base64')
  const url = `app-${version}.deb`
  published.set(`/${url}`, file)
  published.set(
    `/${channel}-linux.yml`,
    `version: ${version}\nfiles:\n  - url: ${url}\n    sha512: ${sha512}\n    size: ${file.length}\npath: ${url}\nsha512: ${sha512}`,
  )
}

test.runIf(process.platform === 'linux').each([
  ['release', '2.0.0', true],
  ['release', '1.9.0', true], // back from a pre-release
  ['release', '2.1.0-beta.1', false],
  ['latest', '2.1.0-beta.1', true],
  ['latest', '1.9.0', false],
] as const)('on %s, version %s is taken: %s', async (channel, version, isTaken) => {
  publish(channel, version)
  await updater?.check(channel)
  const hint = 'Your system may ask for permission to install.'
  expect(listener.downloaded.mock.calls).toEqual(isTaken ? [[version, hint]] : [])
  expect(listener.upToDate).toHaveBeenCalledTimes(isTaken ? 0 : 1)
})

test('a damaged package fails once', async () => {
  publish('latest', '3.0.0')
  published.set('/app-3.0.0.deb', 'package 9.9.9')
  await updater?.check('latest')
  expect(listener.failed).toHaveBeenCalledOnce()
  expect(listener.downloaded).not.toHaveBeenCalled()
})
