import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import type { RendererManifest } from './manifest.ts'
import { RendererOta, type RendererOtaOptions } from './renderer-ota.ts'
import { PAGES, startPublisher } from './testing/publisher.ts'

const { url, publicKeyPem, blobs, release, withdraw } = await startPublisher()
const publicKeys = new Map([['k1', { alg: 'ed25519', publicKeyPem }]] as const)
const storageDir = mkdtempSync(join(tmpdir(), 'renderer-ota-'))
afterAll(() => rmSync(storageDir, { recursive: true, force: true }))

const blobOf = (manifest: RendererManifest, path: string) => manifest.files[path]?.sha512 ?? ''
const storeBad = (ids: string[]) => {
  mkdirSync(storageDir, { recursive: true })
  writeFileSync(join(storageDir, 'bad.json'), JSON.stringify(ids))
}

const asked: string[] = []
const fetchImpl: typeof fetch = (input, init) => {
  asked.push(new Request(input).url.slice(`${url}/releases/renderer/`.length))
  return fetch(input, init)
}
let time = 0
const start = (options: Partial<RendererOtaOptions> = {}) =>
  new RendererOta({
    storageDir,
    baseUrl: `${url}/`,
    channel: 'release',
    publicKeys,
    fetchImpl,
    now: () => time,
    ...options,
  })

/** Starts with a bundle that was applied before. */
async function applied() {
  const manifest = release()
  const ota = start()
  await ota.checkForUpdate()
  await ota.applyStaged()
  asked.length = 0
  return { ota, manifest }
}

beforeEach(() => {
  withdraw()
  rmSync(storageDir, { recursive: true, force: true })
  asked.length = 0
})

test('a new bundle is fetched once, shown when it is applied, and again after a restart', async () => {
  const manifest = release()
  const { id } = manifest
  const ota = start()
  const progress: number[] = []
  expect(await ota.checkForUpdate(percent => progress.push(percent))).toEqual({
    status: 'ready',
    id,
    downloadedFiles: 2,
  })
  expect(progress).toEqual([50, 100])
  expect(await ota.checkForUpdate()).toEqual({ status: 'ready', id, downloadedFiles: 0 })
  expect(asked).toHaveLength(4) // two manifests, two contents
  expect(ota.resolveFile('/main/index.html')).toBeUndefined()

  expect(await ota.applyStaged()).toEqual({ applied: true, id })
  expect(await ota.applyStaged()).toEqual({ applied: false })
  expect(await ota.checkForUpdate()).toEqual({ status: 'up-to-date', id })

  const next = start()
  await next.ready()
  const page = next.resolveFile('/main/index.html')
  expect(page?.contentType).toBe('text/html; charset=utf-8')
  expect(readFileSync(page?.filePath ?? '', 'utf8')).toBe('<p>new')
  expect(['/main/other.js', '/constructor', '/../main/app.js'].map(path => next.resolveFile(path))).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

test.each([
  ['none', undefined, {}],
  ['incompatible', { shellApi: 2 }, {}],
  ['ready', { shellApi: 2 }, { shellApiVersion: 2 }],
  ['blacklisted', { id: 'bad' }, {}],
  ['up-to-date', { id: 'shipped' }, {}],
  ['up-to-date', { builtAt: '2026-01-01T11:59:00+01:00' }, { bundledBuiltAt: '2026-01-01T11:00:00Z' }],
  ['ready', { builtAt: '2026-01-01T12:01:00+01:00' }, { bundledBuiltAt: '2026-01-01T11:00:00Z' }],
])('a check answers %s for %o', async (status, changes, options) => {
  if (changes) release(PAGES, changes)
  storeBad(['bad'])
  const ota = start({ bundledId: 'shipped', ...options })
  expect(await ota.checkForUpdate()).toMatchObject({ status })
  expect(asked).toHaveLength(status === 'ready' ? 3 : 1)
})

test('the shipped pages can come back as a bundle', async () => {
  await applied()
  const { id } = release({ 'main/index.html': '<p>shipped' })
  expect(await start({ bundledId: id }).checkForUpdate()).toMatchObject({ status: 'ready', id })
})

test('nothing is taken without a trusted key, also not what was applied before', async () => {
  await applied()
  const ota = start({ publicKeys: undefined })
  await ota.ready()
  expect(ota.activeId).toBeUndefined()
  expect(existsSync(join(storageDir, 'active.json'))).toBe(false)
  await expect(ota.checkForUpdate()).rejects.toThrow(/^Renderer manifest \w+ signature verification failed$/)
})

test('a path that leads out of the bundle is refused before any download', async () => {
  release({ 'main/index.html': '<p>new', '../x': 'x' })
  await expect(start().checkForUpdate()).rejects.toThrow('Invalid renderer manifest path: ../x')
  expect(asked).toEqual(['release.json'])
})

test.each([
  ['run(', 'size mismatch'],
  ['ruin)', 'checksum mismatch'],
  [undefined, 'failed: 404'],
])('a file that arrives as %o fails the check, and the others stay', async (content, reason) => {
  const manifest = release()
  const digest = blobOf(manifest, 'copy.js')
  const blob = join(blobs, digest)
  rmSync(blob)
  if (content !== undefined) writeFileSync(blob, content)
  const ota = start()
  await expect(ota.checkForUpdate()).rejects.toThrow(`Renderer blob ${digest.slice(0, 12)} ${reason}`)
  expect(await ota.applyStaged()).toEqual({ applied: false })

  const other = join(storageDir, 'blobs', blobOf(manifest, 'main/index.html'))
  await eventually(() => expect(existsSync(other)).toBe(true))
  writeFileSync(blob, 'run()')
  expect(await ota.checkForUpdate()).toMatchObject({ status: 'ready', downloadedFiles: 1 })
})

test('a failing backend is told', async () => {
  const ota = start({ fetchImpl: async () => new Response('', { status: 503 }) })
  await expect(ota.checkForUpdate()).rejects.toThrow('Renderer manifest request failed: 503')
})

test.each([
  ['after 5 s', 5_000, false, true],
  ['after 20 s', 20_000, false, false],
  ['once it has proved itself', 5_000, true, false],
])('a crash %s', async (_case, ms, isHealthy, rolledBack) => {
  const { ota, manifest } = await applied()
  time += ms
  if (isHealthy) await ota.markHealthy()
  const crash = ota.reportCrash()
  await Promise.resolve()
  expect(ota.resolveFile('/copy.js') === undefined).toBe(rolledBack) // at once, for the page that loads next
  expect(await crash).toEqual(rolledBack ? { rolledBack, badId: manifest.id } : { rolledBack })

  const next = start()
  await next.ready()
  expect(next.activeId).toBe(rolledBack ? undefined : manifest.id)
  expect(next.inProbation).toBe(!rolledBack && !isHealthy)
  expect(await next.checkForUpdate()).toEqual({ status: rolledBack ? 'blacklisted' : 'up-to-date', id: manifest.id })
  expect(readdirSync(join(storageDir, 'blobs'))).toHaveLength(rolledBack ? 0 : 2)
})

test('the page before doesn’t vouch for the bundle that takes its place', async () => {
  const { id } = release()
  const ota = start()
  await ota.checkForUpdate()
  await Promise.all([ota.applyStaged(), ota.markHealthy()])
  expect(await ota.reportCrash()).toEqual({ rolledBack: true, badId: id })
})

test('a bundle is also rolled back when the disk takes nothing more', async () => {
  const { ota } = await applied()
  mkdirSync(join(storageDir, 'bad.json'))
  await expect(ota.reportCrash()).rejects.toThrow('bad.json')
  const next = start()
  await next.ready()
  expect(next.activeId).toBeUndefined()
})

test('the last twenty bad bundles are remembered', async () => {
  const ids = Array.from({ length: 20 }, (_, index) => `bad-${index}`)
  storeBad(ids)
  const { ota, manifest } = await applied()
  await ota.reportCrash()
  expect(JSON.parse(readFileSync(join(storageDir, 'bad.json'), 'utf8'))).toEqual([...ids.slice(1), manifest.id])
})

test.each<[string, Partial<RendererOtaOptions>, ((manifest: RendererManifest) => void)?]>([
  ['of another channel', { channel: 'latest' }],
  ['for an older application', { shellApiVersion: 2 }],
  ['older than the shipped pages', { bundledBuiltAt: '2999-01-01' }],
  ['rolled back', {}, ({ id }) => storeBad([id])],
  [
    'spoilt on the disk',
    {},
    manifest => writeFileSync(join(storageDir, 'blobs', blobOf(manifest, 'copy.js')), 'ruin)'),
  ],
  ['not readable', {}, () => writeFileSync(join(storageDir, 'active.json'), '{"channel":')],
])('a stored bundle that is %s is dropped at the start', async (_case, options, spoil) => {
  const { manifest } = await applied()
  spoil?.(manifest)
  const ota = start(options)
  await ota.ready()
  expect(ota.activeId).toBeUndefined()
  expect(existsSync(join(storageDir, 'active.json'))).toBe(false)
})

test('a bundle that lost a file since the check is fetched again', async () => {
  const manifest = release()
  const ota = start()
  await ota.checkForUpdate()
  rmSync(join(storageDir, 'blobs', blobOf(manifest, 'copy.js')))
  expect(await ota.applyStaged()).toEqual({ applied: false })
  expect(await ota.checkForUpdate()).toMatchObject({ status: 'ready', downloadedFiles: 1 })
  expect(await ota.applyStaged()).toMatchObject({ applied: true })
})

test('another channel drops the pages of this one, also those on their way', async () => {
  await applied()
  release({ 'main/index.html': '<p>newer' })
  const switched: unknown[] = []
  const ota = start({
    async fetchImpl(input, init) {
      if (new Request(input).url.includes('/blobs/')) switched.push(await ota.setChannel('latest'))
      return fetch(input, init)
    },
  })
  expect(await ota.checkForUpdate()).toEqual({ status: 'none' })
  expect(switched).toEqual([{ shouldReload: true }])
  expect([ota.activeId, ota.stagedId, ota.currentChannel]).toEqual([undefined, undefined, 'latest'])
  expect(await ota.setChannel('latest')).toEqual({ shouldReload: false })
  expect(await ota.setChannel('release')).toEqual({ shouldReload: false })
})
