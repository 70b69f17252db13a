import { app, BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { control } from '#standin'
import { start } from './start.ts'

test('an application that a link has started ends when it is asked to quit while it starts', async () => {
  let load = () => {}
  vi.spyOn(BrowserWindow.prototype, 'loadURL').mockReturnValue(new Promise(resolve => (load = resolve)))
  vi.spyOn(app, 'exit').mockReturnValue()
  const relaunch = vi.spyOn(app, 'relaunch')
  process.argv.push('quorvex://late')
  start({
    main: {},
    windows: { main: {} },
    menu: { items: [] },
    tray: { icon: 'public/tray.png', tooltip: '', items: [] },
    stores: {},
    routers: {},
    scheme: 'quorvex',
    permissions: [],
    csp: '',
  })
  const settled = () => new Promise(resolve => setTimeout(resolve))
  control.do.ready()
  await settled()
  control.do.quit()
  load()
  await settled()
  expect(relaunch).not.toHaveBeenCalled()
})
