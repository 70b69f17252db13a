import { EventEmitter } from 'node:events'
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { BrowserWindow, type WebContents } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { server } from '#modules/server/contract.ts'
import { infrastructureImages } from '../local-backend/endpoints/infrastructure-files.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import { cancelInfrastructureDownload, downloadInfrastructureFile } from './infrastructure-download.ts'
import { installAuth } from './session/request-hooks.ts'

const { url, fault, change, signUp } = await startTestBackend()
const { token, call } = await signUp('ann')
const { id: serverId } = await call(server, 'create', { name: 'Garden club', clientKey: 'k' })
const { id: groupId } = await call(channel, 'create', { serverId, name: 'shop', kind: 'text' })
installAuth(url, { pageToken: async () => token }, () => false)

const folder = await mkdtemp(join(tmpdir(), 'downloads-'))
vi.stubEnv('XDG_DOWNLOAD_DIR', folder)
const { webContents } = new BrowserWindow({ show: false })

const input = {
  provider: 'cloudflare-images',
  nodeId: 'node',
  imageId: 'team/logo & more',
  expectedFingerprint: 'a'.repeat(64),
  groupId,
} as const
const download = (contents: WebContents = webContents, given: string | null = token) =>
  downloadInfrastructureFile(contents, url, given, input)

afterEach(() => vi.useRealTimers())

test('the file is saved once, for a person who is signed in', async () => {
  const file = join(folder, 'source')
  await writeFile(file, 'picture')
  change(({ store }) =>
    infrastructureImages(store).put(`${input.groupId} ${input.imageId}`, {
      name: 'logo.png',
      fingerprint: input.expectedFingerprint,
      file,
    }),
  )
  const first = download()
  await expect(download()).rejects.toThrow('This file is already downloading.')
  await first
  expect(await readFile(join(folder, 'logo.png'), 'utf8')).toBe('picture')
  await expect(download(webContents, null)).rejects.toThrow('Sign in again before downloading this file.')
})

test.each([
  [403, { 'x-infrastructure-transfer-error': 'denied' }, 'This connection cannot read the selected image.'],
  [500, { 'x-infrastructure-transfer-error': 'toString' }, 'Couldn’t download this file. Refresh and try again.'],
  [302, { location: '/elsewhere' }, 'The image request redirected and was refused.'],
  [200, { 'content-disposition': 'inline' }, 'The server did not return the requested file. Sign in again and retry.'],
])('%i with %o is refused', async (status, headers, message) => {
  fault({ path: '/api/infrastructure/files', status, headers })
  await expect(download()).rejects.toThrow(message)
})

test('a lost connection is told at once, and the file may be asked for again', async () => {
  for (const _ of [1, 2]) {
    fault({ path: '/api/infrastructure/files', cut: 'before' })
    await expect(download()).rejects.toThrow('Couldn’t download this file. Try again.')
  }
})

/** A window whose requests get no answer until the test gives one. */
function silentWindow(nodeId: string) {
  const session = new EventEmitter()
  const asked = vi.fn()
  const events = Object.assign(new EventEmitter(), { id: 7, session, downloadURL: asked, isDestroyed: () => false })
  const contents = events as unknown as WebContents
  return {
    contents,
    download: () => downloadInfrastructureFile(contents, url, token, { ...input, nodeId }),
    cancelFrom: (from: WebContents) => cancelInfrastructureDownload(from, url, { ...input, nodeId }),
    /** Tells whether the file was kept from being saved. */
    answer: () => {
      const preventDefault = vi.fn()
      const [address] = asked.mock.calls[0] ?? []
      const [once, cancel] = [vi.fn(), vi.fn()]
      const item = { getURLChain: () => [address], getContentDisposition: () => 'attachment', once, cancel }
      session.emit('will-download', { preventDefault }, item, contents)
      return preventDefault.mock.calls.length > 0
    },
  }
}

test('an answer that comes too late is not saved, and frees the file', async () => {
  vi.useFakeTimers()
  const { contents, download, cancelFrom, answer } = silentWindow('late')
  const late = expect(download()).rejects.toThrow('The download did not start in time.')
  await vi.advanceTimersByTimeAsync(30_000)
  await late
  await expect(download()).rejects.toThrow('already downloading')
  expect(answer()).toBe(true)

  const again = expect(download()).rejects.toThrow('Download cancelled.')
  cancelFrom(webContents)
  expect(answer()).toBe(false)
  cancelFrom(contents)
  await again
})

test('without any answer the file may be asked for again after a while', async () => {
  vi.useFakeTimers()
  const { contents, download, answer } = silentWindow('offline')
  const closed = expect(download()).rejects.toThrow('The window closed before the download finished.')
  contents.emit('destroyed')
  await closed
  await vi.advanceTimersByTimeAsync(60_000)
  void download()
  expect(answer()).toBe(false)
})
