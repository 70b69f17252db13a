import { mkdir, mkdtemp, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { pendingInvites } from '../local-backend/endpoints/invite.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import { codeFromDownloads, firstLaunchInvite } from './first-invite.ts'

const { url, change, fault } = await startTestBackend()
const folder = await mkdtemp(join(tmpdir(), 'downloads-'))
vi.stubEnv('XDG_DOWNLOAD_DIR', folder)

const invite = (code: string) => change(({ store }) => pendingInvites(store).put('next', code))
const download = async (name: string, daysAgo: number) => {
  const time = Date.now() / 1000 - daysAgo * 24 * 3600
  await writeFile(join(folder, name), '')
  await utimes(join(folder, name), time, time)
}

beforeEach(async () => {
  await rm(join(app.getPath('userData'), 'asked-for-invite'), { force: true })
  await rm(folder, { recursive: true })
  await mkdir(folder)
})

test('the backend is asked until it answers, and never again', async () => {
  invite('bot-b7')
  fault({ path: '/invite/pending', status: 503 })
  expect(await firstLaunchInvite(url)).toBeNull()
  expect(await firstLaunchInvite(url)).toBe('bot-b7')
  invite('later')
  expect(await firstLaunchInvite(url)).toBeNull()
})

test('the newest installer tells the code that the backend doesn’t know', async () => {
  invite('not a code')
  await download('harborloom-older.dmg', 2)
  await download('harborloom-AbC_9 2.dmg', 1)
  expect(await firstLaunchInvite(url)).toBe('AbC_9')
})

test.each([
  ['harborloom-old.dmg', 8],
  ['harborloom-abc.zip', 0],
  [`harborloom-${'x'.repeat(65)}.dmg`, 0],
])('%s from %i days ago is no invitation', async (name, daysAgo) => {
  await download(name, daysAgo)
  expect(await codeFromDownloads()).toBeNull()
})

test('without a folder of downloads there is no code', async () => {
  await rm(folder, { recursive: true })
  expect(await codeFromDownloads()).toBeNull()
  await mkdir(folder)
})
