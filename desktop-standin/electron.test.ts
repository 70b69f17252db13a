import { writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import electron, { app, BrowserWindow, clipboard, globalShortcut, Menu, net, safeStorage, screen } from 'electron'
import contextMenu from 'electron-context-menu'
import { expect, test, vi } from 'vitest'
import { control } from '#standin'

test('an ability that it lacks says its name, wherever it is asked for', () => {
  const required: Record<string, unknown> = createRequire(import.meta.url)('electron')
  expect(required.app).toBe(app)
  expect(electron.app).toBe(app)
  expect(() => required.inAppPurchase).toThrow('The desktop stand-in has no electron.inAppPurchase')
  expect(() => app.getLocale()).toThrow('The desktop stand-in has no app.getLocale')
  expect(() => new BrowserWindow().setOpacity(1)).toThrow('The desktop stand-in has no BrowserWindow.setOpacity')
})

test('a window tells where it goes, and nothing more once it is closed', () => {
  const window = new BrowserWindow({ x: 100, y: 50, width: 400, height: 300, title: 'Notes' })
  const told: string[] = []
  const emit = window.emit.bind(window)
  window.emit = (name: string, ...args: never[]) => told.push(name) > 0 && emit(name as never, ...args)

  window.maximize()
  expect(window.getBounds()).toEqual(screen.getPrimaryDisplay().workArea)
  expect(window.getNormalBounds()).toEqual({ x: 100, y: 50, width: 400, height: 300 })
  window.minimize()
  window.restore()
  window.unmaximize()
  window.setBounds({ width: 500 })
  window.hide()
  window.show()
  window.close()
  expect(told.join(' ')).toBe(
    'maximize resize move blur minimize restore unmaximize resize move resize hide show focus close closed',
  )
  expect(window.isDestroyed()).toBe(true)
  expect(() => window.webContents).toThrow('Object has been destroyed')
})

test('a person finds menu items by their labels', () => {
  const click = vi.fn()
  const submenu = [
    { label: 'Sound', type: 'checkbox' as const, click },
    { label: 'Off', enabled: false, click },
    { label: 'Secret', visible: false, click },
  ]
  Menu.setApplicationMenu(Menu.buildFromTemplate([{ label: 'Voice', submenu }, { role: 'editMenu' }]))
  control.do.menu('Voice', 'Sound')
  expect(control.do.state().menu?.[0]).toMatchObject({ items: [{ label: 'Sound', checked: true }, { label: 'Off' }] })
  expect(() => control.do.menu('Voice', 'Off')).toThrow('disabled')
  expect(() => control.do.menu('Voice', 'Secret')).toThrow('No menu item "Secret", only: Sound, Off')
  expect(click).toHaveBeenCalledOnce()

  const closed = vi.fn(() => expect(click).toHaveBeenCalledOnce()) // a menu closes before its item is clicked
  Menu.buildFromTemplate(submenu).popup({ callback: closed })
  control.do.popup('Sound')
  expect(closed).toHaveBeenCalledOnce()
  expect(click).toHaveBeenCalledTimes(2)
})

test('a right click copies the address of a link', async () => {
  contextMenu()
  const { webContents } = new BrowserWindow()
  const link = { linkURL: 'https://example.com/a', linkText: 'A', mediaType: 'none' }
  webContents.emit('context-menu', {}, { ...link, selectionText: '', editFlags: {}, dictionarySuggestions: [] })
  control.do.popup('Copy Lin&k')
  await vi.waitUntil(async () => (await clipboard.readText()) === link.linkURL)
})

test('a shortcut belongs to one program, however it is written', () => {
  const run = vi.fn()
  control.do.set({ taken: ['Alt+F4'] })
  expect(globalShortcut.register('CommandOrControl+Shift+M', run)).toBe(true)
  expect(globalShortcut.register('shift+cmdorctrl+m', run)).toBe(false)
  expect(globalShortcut.register('Alt+F4', run)).toBe(false)
  expect(() => globalShortcut.register('Shift+Nothing', run)).toThrow('conversion failure')
  control.do.shortcut('Shift+CmdOrCtrl+M')
  expect(run).toHaveBeenCalledOnce()
})

test('secrets can be read by this profile only, and not without encryption', async () => {
  const secret = safeStorage.encryptString('täglich')
  expect(secret.toString('latin1')).not.toContain('glich')
  expect(await safeStorage.decryptStringAsync(secret)).toEqual({ result: 'täglich', shouldReEncrypt: false })
  expect(() => safeStorage.decryptString(Buffer.from(secret).fill(0, -1))).toThrow()
  vi.stubEnv('STANDIN_NO_ENCRYPTION', '1')
  expect(safeStorage.isEncryptionAvailable()).toBe(false)
  expect(() => safeStorage.encryptString('a')).toThrow('not available')
  vi.unstubAllEnvs()
})

test.each([
  [undefined, 200, '0123456789'],
  ['bytes=2-4', 206, '234'],
  ['bytes=7-', 206, '789'],
  ['bytes=-2', 206, '89'],
  ['bytes=20-', 416, ''],
])('a file answers the range %s with %i', async (range, status, text) => {
  const file = join(app.getPath('userData'), 'digits.css')
  writeFileSync(file, '0123456789')
  const answer = await net.fetch(pathToFileURL(file).href, { headers: range ? { range } : {} })
  expect([answer.status, await answer.text()]).toEqual([status, text])
})
