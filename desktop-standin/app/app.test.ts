import { app, BrowserWindow } from 'electron'
import { expect, test } from 'vitest'
import { control } from '#standin'

test('the application begins, and ends only when everyone agrees', async () => {
  const told: string[] = []
  let refused = ''
  for (const name of ['ready', 'before-quit', 'window-all-closed', 'will-quit', 'quit'] as const) {
    app.on(name as 'before-quit', event => {
      told.push(name)
      if (name === refused) event.preventDefault()
    })
  }
  control.do.ready()
  await app.whenReady()

  const window = new BrowserWindow()
  window.on('close', event => {
    told.push('close')
    if (refused === 'close') event.preventDefault()
  })
  for (refused of ['before-quit', 'close', 'will-quit']) app.quit()
  expect(BrowserWindow.getAllWindows()).toEqual([])
  new BrowserWindow().close()
  refused = ''
  app.quit()
  expect(told.join(' ')).toBe(
    'ready before-quit before-quit close before-quit close will-quit window-all-closed before-quit will-quit quit',
  )
})
