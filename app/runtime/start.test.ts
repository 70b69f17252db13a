import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { app, BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'
import { z } from '#core/zod.ts'
import type { RuntimeContext } from './context.ts'
import { start } from './start.ts'
import { defineStore } from './stores.ts'

const call = defineStore({ schema: z.object({ muted: z.boolean() }), initial: { muted: false }, persist: false })
type Context = RuntimeContext<{ call: typeof call }>

const steps: string[] = []
let context: Context | undefined
const loadURL = vi.spyOn(BrowserWindow.prototype, 'loadURL').mockResolvedValue()
const exit = vi.spyOn(app, 'exit').mockReturnValue()

const startApplication = () =>
  start({
    main: {
      beforeReady: ({ mode }) => void steps.push(mode),
      ready(given) {
        context = given
        given.stores.subscribe('call', given.menu.refresh)
        steps.push('ready')
      },
      windowCreated({ name, onDispose }) {
        steps.push(`${name} made`)
        onDispose(() => steps.push(`${name} gone`))
      },
      link: ({ url }) => void steps.push(url.href),
      activate: () => void steps.push('activated'),
      dispose: async () => void steps.push('disposed'),
    },
    windows: { main: { width: 1280, height: 820, rememberBounds: true } },
    menu: {
      items: [
        { menu: 'App', label: 'Settings…', run: () => void steps.push('settings') },
        { menu: 'Go', label: 'Home', window: 'main' },
        { menu: 'View', label: 'Muted', checked: ({ stores }) => stores.get('call').muted },
        {
          menu: 'Voice',
          label: ({ stores }) => (stores.get('call').muted ? 'Unmute' : 'Mute'),
          accelerator: 'Ctrl+M',
          run: ({ stores }) => stores.update('call', ({ muted }) => ({ muted: !muted })),
        },
        { menu: 'Go', separator: true },
      ],
    },
    tray: {
      icon: 'public/tray.png',
      tooltip: ({ stores }) => `muted: ${stores.get('call').muted}`,
      window: 'main',
      items: [
        { label: 'Open', window: 'main' },
        { separator: true },
        { label: 'Hidden', visible: () => false },
        { separator: true },
        { label: 'Leave' },
      ],
    },
    stores: { call },
    routers: {},
    scheme: 'quorvex',
    permissions: [],
    csp: '',
  })
const taken = () => steps.splice(0)
const settled = () => new Promise(resolve => setTimeout(resolve))
const windowState = () => control.do.state().windows[0]

test('an instance beside another one ends at once', () => {
  const takeLock = vi.spyOn(app, 'requestSingleInstanceLock').mockReturnValueOnce(false)
  startApplication()
  expect(exit).toHaveBeenCalledWith(0)
  expect(taken()).toEqual(['development']) // the profile folder comes before the lock
  exit.mockClear()
  takeLock.mockRestore()
})

test('the last link that comes before the platform is ready opens after the first load', async () => {
  startApplication()
  control.do.link('quorvex://first')
  control.do.link('https://quorvex')
  control.do.link('quorvex://second')
  let load = () => {}
  loadURL.mockReturnValueOnce(new Promise(resolve => (load = resolve)))
  expect(taken()).toEqual(['development'])

  control.do.ready()
  await settled()
  expect(taken()).toEqual(['ready', 'main made'])
  expect(loadURL).toHaveBeenCalledWith('app://app/main/index.html')
  load()
  await settled()
  expect(taken()).toEqual(['quorvex://second'])
})

test('a second start shows the window, then opens its link', async () => {
  BrowserWindow.getAllWindows()[0]?.minimize()
  app.emit('second-instance', {}, ['electron', '.'], '', {})
  await settled()
  expect(windowState()).toMatchObject({ minimized: false, focused: true })
  await context?.windows.open('main', { query: { from: 'a b' } })
  expect(loadURL).toHaveBeenLastCalledWith('app://app/main/index.html?from=a+b')
  control.do.link('quorvex://later')
  await settled()
  expect(taken()).toEqual(['quorvex://later'])
})

// On macOS the first menu is the application’s own.
test.skipIf(process.platform === 'darwin')('menus and tray follow the stores', () => {
  const { menu, tray } = control.do.state()
  const labels = menu?.map(entry => (typeof entry === 'string' ? entry : entry.label))
  expect(labels).toEqual(['File', 'Edit', 'View', 'Go', 'Voice', 'Window'])
  expect(menu?.[0]).toMatchObject({ items: [{ label: 'Settings…' }, '—', { label: 'Quit' }] })
  expect(tray).toMatchObject({ toolTip: 'muted: false', menu: [{ label: 'Open' }, '—', { label: 'Leave' }] })

  control.do.menu('Voice', 'Mute')
  control.do.menu('View', 'Muted') // the system turns its check over, the store stays
  expect(control.do.state().tray?.toolTip).toBe('muted: true')
  const view = control.do.state().menu?.[2]
  expect(view).toMatchObject({ items: expect.arrayContaining([expect.objectContaining({ checked: true })]) })
  control.do.menu('Voice', 'Unmute')
})

test('closing a window while its page loads is no failure', async () => {
  control.do.close()
  for (const query of [undefined, { from: 'a link' }]) {
    let fail: (reason: Error) => void = () => {}
    if (query) await context?.windows.open('main')
    loadURL.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
    const opened = context?.windows.open('main', { query })
    control.do.close()
    fail(new Error('ERR_FAILED'))
    await expect(opened).resolves.toBeUndefined()
  }
  await context?.windows.open('main')
  taken()
})

test('a window comes back where it stood', async () => {
  const bounds = { x: 30, y: 40, width: 700, height: 600 }
  const main = context?.windows.main()?.window
  main?.setBounds({ ...bounds, x: 20 })
  main?.setBounds(bounds)
  const saved = () => JSON.parse(readFileSync(join(app.getPath('userData'), 'bounds'), 'utf8'))
  await eventually(() => expect(saved().main).toMatchObject(bounds))
  main?.maximize()
  control.do.close()
  expect(taken()).toEqual(['main gone'])

  control.do.activate()
  expect(taken()).toEqual(['activated', 'main made'])
  expect(windowState()).toMatchObject({ maximized: true })
  context?.windows.main()?.window.unmaximize()
  expect(windowState()?.bounds).toEqual(bounds)
})

test('the first request to quit waits until all has ended', async () => {
  control.do.quit()
  expect(taken()).toEqual(['disposed'])
  // Who starts it again by now gets it anew.
  const relaunch = vi.spyOn(app, 'relaunch').mockReturnValue()
  control.do.link('quorvex://again')
  expect(relaunch.mock.lastCall?.[0]?.args?.at(-1)).toBe('quorvex://again')
  expect(exit).not.toHaveBeenCalled()
  await eventually(() => expect(exit).toHaveBeenCalledWith(0))
  expect(taken()).toEqual(['main gone'])
})
