import { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { control } from '#standin'
import { start } from './start.ts'

test('a link waits for the window that it opens, and the newest has the last word', async () => {
  let load = () => {}
  vi.spyOn(BrowserWindow.prototype, 'loadURL').mockImplementation(() => new Promise(resolve => (load = resolve)))
  const opened: string[] = []
  start({
    main: { link: ({ url }) => void opened.push(url.host) },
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
  const open = async (...hosts: string[]) => {
    for (const host of hosts) control.do.link(`quorvex://${host}`)
    await settled()
    const atOnce = opened.splice(0)
    load()
    await settled()
    return { atOnce, loaded: opened.splice(0) }
  }
  control.do.link('quorvex://early')
  control.do.ready()
  await settled()
  expect(await open('first')).toEqual({ atOnce: ['first'], loaded: [] })
  control.do.close()
  expect(await open('second')).toEqual({ atOnce: [], loaded: ['second'] })
  control.do.close()
  expect(await open('third', 'fourth')).toEqual({ atOnce: ['fourth'], loaded: [] })
  control.do.close()
  control.do.link('quorvex://late')
  control.do.close()
  expect(await open()).toEqual({ atOnce: [], loaded: [] })
})
