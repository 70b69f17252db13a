import { app, autoUpdater, shell } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'
import { createAppUpdates } from './updates.ts'
import { noticeBoard } from './updates/testing/notice-board.ts'

const FOUR_HOURS = 14_400_000
const { platform } = process
const run = (name: NodeJS.Platform) => Object.defineProperty(process, 'platform', { value: name })

const check = vi.spyOn(autoUpdater, 'checkForUpdates')
const install = vi.spyOn(autoUpdater, 'quitAndInstall').mockReturnValue()
const error = vi.spyOn(console, 'error').mockReturnValue()
const beforeQuit = vi.fn<() => void>()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  Object.assign(app, { isPackaged: true })
  run('darwin')
})
afterEach(() => {
  app.emit('will-quit')
  autoUpdater.removeAllListeners()
  run(platform)
  vi.useRealTimers()
})

function start(packaged = true) {
  Object.assign(app, { isPackaged: packaged })
  const board = noticeBoard()
  const updates = createAppUpdates('http://backend', board)
  updates.checkForUpdates(beforeQuit, 'release')
  return { ...updates, board }
}

test('a developer’s build looks for nothing', () => {
  const { board, retryUpdate } = start(false)
  retryUpdate()
  expect(check).not.toHaveBeenCalled()
  expect(board.state().updateStatus).toBeNull()
})

test('a found version downloads at once and installs when the person asks', () => {
  const { board, checkForUpdates, installUpdate, retryUpdate } = start()
  checkForUpdates(beforeQuit, 'latest')
  retryUpdate()
  expect(check).toHaveBeenCalledOnce()
  expect(control.do.state().feed).toBe(`http://backend/releases/darwin-${process.arch}/feed.json`)
  expect(board.state().updateStatus).toEqual({ phase: 'checking' })

  control.do.update('update-available')
  expect(board.state().updateStatus).toEqual({ phase: 'downloading' })
  installUpdate()
  expect(install).not.toHaveBeenCalled()

  control.do.update('update-downloaded', {}, 'notes', '')
  expect(board.state()).toEqual({ update: 'the latest version', updateStatus: { phase: 'ready' } })
  installUpdate()
  expect(install).toHaveBeenCalledOnce()
  control.do.update('before-quit-for-update')
  expect(beforeQuit).toHaveBeenCalledOnce()
})

test('it looks again every four hours and on another channel, but not beside a check or a waiting update', () => {
  const { board, setUpdateChannel } = start()
  setUpdateChannel('latest')
  vi.advanceTimersByTime(FOUR_HOURS)
  expect(check).toHaveBeenCalledTimes(1)

  control.do.update('update-not-available')
  expect(board.state().updateStatus).toBeNull()
  vi.advanceTimersByTime(FOUR_HOURS)
  expect(check).toHaveBeenCalledTimes(2)
  expect(control.do.state().feed).toMatch(/latest\.json$/)

  control.do.update('update-not-available')
  setUpdateChannel('release')
  setUpdateChannel('release')
  expect(check).toHaveBeenCalledTimes(3)

  control.do.update('update-downloaded', {}, '', '2.0.0')
  setUpdateChannel('latest')
  vi.advanceTimersByTime(FOUR_HOURS)
  expect(check).toHaveBeenCalledTimes(3)
})

test('after a failure the person can try again', async () => {
  check.mockImplementationOnce(() => {
    throw new Error('offline')
  })
  const { board, retryUpdate } = start()
  const failed = { update: null, updateStatus: { phase: 'error', message: 'Update failed. Click to retry.' } }
  await eventually(() => expect(board.state()).toEqual(failed))
  retryUpdate()
  expect(board.state().updateStatus).toEqual({ phase: 'checking' })
  control.do.update('error', new Error('damaged'))
  expect(board.state()).toEqual(failed)
  expect(error).toHaveBeenLastCalledWith('[harborloom] Update failed', new Error('damaged'))
})

test('announced pages stay announced while a check finds nothing', () => {
  const { board } = start()
  const reload = { update: 'b2', updateStatus: { phase: 'ready', kind: 'reload' } } as const
  board.update(reload)
  control.do.update('update-not-available')
  expect(board.state()).toEqual(reload)
})

test('an AppImage leads to the download page', async () => {
  run('linux')
  const { board, retryUpdate, installUpdate } = start()
  await eventually(() => expect(board.state().updateStatus?.phase).toBe('manual'))
  const open = vi.spyOn(shell, 'openExternal')
  retryUpdate()
  installUpdate()
  expect(open).toHaveBeenCalledExactlyOnceWith('http://backend/download/linux')
})
