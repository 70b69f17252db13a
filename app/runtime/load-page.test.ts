import { BrowserWindow } from 'electron'
import { expect, test } from 'vitest'
import { loadPage } from './load-page.ts'

test('a page that goes while it loads is no failure, though its window is still there', async () => {
  const window = new BrowserWindow()
  window.loadURL = () => Promise.reject(new Error('ERR_FAILED'))
  window.webContents.isDestroyed = () => true
  window.webContents.getURL = () => {
    throw new TypeError('Object has been destroyed')
  }
  await expect(loadPage(window, 'app://app/main/index.html')).resolves.toBeUndefined()
})
