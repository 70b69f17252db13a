import { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { control } from '#standin'
import { start } from './start.ts'

test('a link that comes while the first page loads replaces the one that started the application', async () => {
  let load = () => {}
  vi.spyOn(BrowserWindow.prototype, 'loadURL').mockReturnValue(new Promise(resolve => (load = resolve)))
  const opened: string[] = []
  start({
    main: { link: ({ url }) => void opened.push(url.href) },
    windows: { main: {} },
    menu: { items: [] },
    tray: { icon: 'tray.png', tooltip: '', items: [] },
    stores: {},
    routers: {},
    scheme: 'quorvex',
    permissions: [],
    csp: '',
  })
  const settled = () => new Promise(resolve => setTimeout(resolve))
  control.do.link('quorvex://old')
  control.do.ready()
  await settled()
  control.do.link('quorvex://new')
  load()
  await settled()
  expect(opened).toEqual(['quorvex://new'])
})
