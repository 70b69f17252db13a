import { BrowserWindow } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { control } from '#standin'
import type { Command } from '#bridge/command.ts'
import { initialSettings } from '#bridge/settings.ts'
import { tendMainWindow } from './main-window.ts'

const around = {
  settings: () => initialSettings,
  shell: { update: vi.fn(), send: vi.fn<(command: Command) => void>() },
  pages: { markRendererHealthy: vi.fn(), reportRendererCrash: vi.fn(() => false) },
  isQuitting: () => true,
  recount: () => {},
  openLink: vi.fn<(text: string) => void>(),
}
const overlay = vi.spyOn(BrowserWindow.prototype, 'setTitleBarOverlay')
const reload = vi.fn()

const openHandler = vi.fn<BrowserWindow['webContents']['setWindowOpenHandler']>()

let window: BrowserWindow
let isBlank = false
let disposals: (() => void)[]
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  window = new BrowserWindow()
  window.webContents.reload = reload
  window.webContents.setWindowOpenHandler = openHandler
  window.webContents.executeJavaScript = async () => isBlank
  disposals = []
  tendMainWindow({ name: 'main', window, onDispose: dispose => void disposals.push(dispose) }, around)
})
afterEach(() => {
  for (const dispose of disposals) dispose()
  window.destroy()
  vi.clearAllMocks()
  vi.useRealTimers()
})

const begins = (isSameDocument = false) =>
  window.webContents.emit('did-start-navigation', { isMainFrame: true, isSameDocument })
const loads = () => window.webContents.emit('did-finish-load')
const fails = (code: number, isMainFrame = true) =>
  window.webContents.emit('did-fail-load', {}, code, '', '', isMainFrame)
const ends = (reason: string) => window.webContents.emit('render-process-gone', {}, { reason })
const isHealthy = () => around.pages.markRendererHealthy.mock.calls.length > 0

test('only a page that stays up holds', async () => {
  loads()
  await vi.advanceTimersByTimeAsync(2_900)
  begins() // the next bundle, which hasn't shown anything yet
  await vi.advanceTimersByTimeAsync(3_000)
  expect(isHealthy()).toBe(false)

  fails(-6)
  loads() // the page that tells of the failure
  await vi.advanceTimersByTimeAsync(3_000)
  expect(isHealthy()).toBe(false)

  isBlank = true
  begins()
  loads()
  await vi.advanceTimersByTimeAsync(3_000)
  expect(isHealthy()).toBe(false)

  isBlank = false
  begins()
  loads()
  begins(true)
  fails(-3)
  fails(-6, false)
  await vi.advanceTimersByTimeAsync(3_000)
  expect(isHealthy()).toBe(true)
})

test.each(['k', 'л'])('a page hears of the search that was asked for by "%s" while it loaded', key => {
  const input = { type: 'keyDown', key, code: 'KeyK', control: true }
  const asks = () => window.webContents.emit('before-input-event', {}, input)
  const isReady = () => window.webContents.emit('dom-ready')
  asks() // the page that is left hears it
  begins()
  isReady()
  expect(around.shell.send.mock.calls).toEqual([[{ type: 'searching' }]])
  asks() // there by now
  vi.advanceTimersByTime(2_000)
  begins()
  isReady()
  expect(around.shell.send).toHaveBeenCalledOnce()
})

test('a page that fails to load comes back when there are other pages to show', () => {
  fails(-6)
  expect(reload).not.toHaveBeenCalled()
  around.pages.reportRendererCrash.mockReturnValueOnce(true)
  fails(-6)
  expect(reload).toHaveBeenCalledOnce()
})

test('a crashed page comes back three times a minute', () => {
  ends('clean-exit')
  for (let crash = 0; crash < 4; crash += 1) {
    ends('crashed')
    vi.advanceTimersByTime(15_000)
  }
  expect(reload).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(1_000)
  ends(process.platform === 'linux' ? 'killed' : 'oom')
  expect(reload).toHaveBeenCalledTimes(4)
})

test.each([
  { url: 'https://example.com/a', opened: true, left: true },
  { url: 'x-apple.systempreferences:com.apple.preference.security', opened: true },
  { url: 'quorvex://settings' },
  { url: 'file:///etc/passwd' },
  { url: 'app://app/main/index.html#/a', stays: true },
])('a page that wants to open or go to $url', ({ url, opened = false, left = false, stays = false }) => {
  const { links } = control.do.state()
  const openedSince = () => control.do.state().links.slice(links.length)
  expect(openHandler.mock.lastCall?.[0]({ url } as never)).toEqual({ action: 'deny' })
  expect([openedSince(), around.openLink.mock.calls]).toEqual(opened ? [[url], []] : [[], [[url]]])

  const preventDefault = vi.fn()
  window.webContents.emit('will-navigate', { url, preventDefault })
  expect(preventDefault).toHaveBeenCalledTimes(stays ? 0 : 1)
  expect(openedSince()).toHaveLength(Number(opened) + Number(left))
})

test('a letter opens with what is written, and with no file of this computer', () => {
  const url = 'mailto:"ann"@tide.example?attach=/etc/passwd&subject=Tea?&body=At%0D%0A4'
  openHandler.mock.lastCall?.[0]({ url } as never)
  expect(control.do.state().links.at(-1)).toBe('mailto:%22ann%22@tide.example?subject=Tea?&body=At%0D%0A4')
})

// macOS draws them by itself.
test.skipIf(process.platform === 'darwin')('the window’s buttons follow the system’s colours until it is gone', () => {
  control.do.dark()
  const [bright, deep] = [expect.stringMatching(/^#[e-f]/), expect.stringMatching(/^#[0-2]/)]
  expect(overlay.mock.calls).toMatchObject([
    [{ color: bright, symbolColor: deep }],
    [{ color: deep, symbolColor: bright }],
  ])
  for (const dispose of disposals) dispose()
  control.do.dark(false)
  expect(overlay).toHaveBeenCalledTimes(2)
})
