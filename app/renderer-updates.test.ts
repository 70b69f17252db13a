import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { createRendererUpdates } from './renderer-updates.ts'
import { RendererOta } from './renderer-updates/renderer-ota.ts'
import { startPublisher } from './renderer-updates/testing/publisher.ts'
import { noticeBoard } from './updates/testing/notice-board.ts'

const { url, publicKeyPem, release, withdraw } = await startPublisher()
const storageDir = join(app.getPath('userData'), 'renderer')
const error = vi.spyOn(console, 'error').mockReturnValue()
const reload = vi.fn<() => void>()

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  vi.stubEnv('QUORVEX_ENABLE_RENDERER_OTA', '1')
  vi.stubEnv('QUORVEX_RENDERER_PUBLIC_KEY', publicKeyPem)
  vi.clearAllMocks()
  rmSync(storageDir, { recursive: true, force: true })
  withdraw()
})
afterEach(() => {
  app.emit('will-quit')
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

function start(board = noticeBoard()) {
  const updates = createRendererUpdates(url, board)
  updates.startRendererUpdates('release', reload)
  const isAnnounced = (id: string) =>
    eventually(() => expect(board.state()).toEqual({ update: id, updateStatus: { phase: 'ready', kind: 'reload' } }))
  return { ...updates, board, isAnnounced }
}
const nothing = { update: null, updateStatus: null }

test('new pages are announced, and shown when the person asks', async () => {
  const { id } = release()
  const { board, isAnnounced, applyRendererUpdate, resolveRendererFile } = start()
  await isAnnounced(id)
  expect(await resolveRendererFile('/copy.js')).toBeUndefined()
  expect(applyRendererUpdate()).toBe(true)
  await eventually(() => expect(reload).toHaveBeenCalledOnce())
  expect(board.state()).toEqual(nothing)

  // The first request after a restart waits until it is known which pages are shown.
  const file = await start().resolveRendererFile('/copy.js')
  expect(readFileSync(file?.filePath ?? '', 'utf8')).toBe('run()')
})

test('pages that lost a file are fetched and announced again', async () => {
  const { id } = release()
  const { board, isAnnounced, applyRendererUpdate } = start()
  await isAnnounced(id)
  const blobs = join(storageDir, 'blobs')
  for (const name of readdirSync(blobs)) rmSync(join(blobs, name))
  const update = vi.spyOn(board, 'update')
  applyRendererUpdate()
  await eventually(() => expect(update).toHaveBeenCalledTimes(2))
  expect(update).toHaveBeenNthCalledWith(1, nothing)
  await isAnnounced(id)
  expect(readdirSync(blobs)).toHaveLength(2)
  expect(reload).not.toHaveBeenCalled()
})

test('an update of the application comes first', async () => {
  const check = vi.spyOn(RendererOta.prototype, 'checkForUpdate')
  const { id } = release()
  const board = noticeBoard()
  board.update({ updateStatus: { phase: 'downloading' } })
  const { isAnnounced, retryRendererUpdate } = start(board)
  retryRendererUpdate()
  vi.advanceTimersByTime(900_000)
  expect(check).not.toHaveBeenCalled()

  board.update({ updateStatus: { phase: 'error' } })
  vi.advanceTimersByTime(900_000)
  await isAnnounced(id)
})

test('a failed check is told, and the next one comes after a while', async () => {
  vi.stubEnv('QUORVEX_RENDERER_PUBLIC_KEY', '')
  release()
  start()
  await eventually(() => expect(error).toHaveBeenCalledTimes(1))
  expect(error.mock.calls[0]?.[0]).toBe('[harborloom] Renderer update check failed')
  vi.advanceTimersByTime(900_000)
  await eventually(() => expect(error).toHaveBeenCalledTimes(2))
})

test('another channel brings its own pages; the same one changes nothing', async () => {
  const { id } = release()
  const latest = release({ 'main/index.html': '<p>latest' }, {}, 'latest')
  const { board, isAnnounced, applyRendererUpdate, setRendererChannel } = start()
  await isAnnounced(id)
  const update = vi.spyOn(board, 'update')
  setRendererChannel('release')
  expect(update).not.toHaveBeenCalled()

  applyRendererUpdate()
  await eventually(() => expect(reload).toHaveBeenCalledTimes(1))
  setRendererChannel('latest')
  await isAnnounced(latest.id)
  expect(reload).toHaveBeenCalledTimes(2)
})

test('pages that crash soon give way to the shipped ones', async () => {
  const { id } = release()
  const updates = start()
  await updates.isAnnounced(id)
  expect(updates.reportRendererCrash()).toBe(false)
  updates.applyRendererUpdate()
  await eventually(() => expect(reload).toHaveBeenCalled())
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(updates.reportRendererCrash()).toBe(true)
  expect(await updates.resolveRendererFile('/copy.js')).toBeUndefined()
  await eventually(() => expect(warn).toHaveBeenCalledWith(`[harborloom] Rolled back renderer bundle ${id}`))
  expect(updates.reportRendererCrash()).toBe(false)
})

test('a developer’s build keeps its pages', async () => {
  vi.stubEnv('QUORVEX_ENABLE_RENDERER_OTA', '')
  release()
  const { applyRendererUpdate, reportRendererCrash, resolveRendererFile, retryRendererUpdate } = start()
  retryRendererUpdate()
  expect([applyRendererUpdate(), reportRendererCrash(), await resolveRendererFile('/copy.js')]).toEqual([
    false,
    false,
    undefined,
  ])
})
