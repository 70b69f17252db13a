import { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { rememberBounds } from './remember-bounds.ts'

test('a full disk keeps nobody from hearing that a window closes', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const window = new BrowserWindow()
  const set = () => {
    throw new Error('ENOSPC')
  }
  rememberBounds(window, 'main', { get: () => undefined, set })
  const closes = vi.fn()
  window.on('close', closes)
  window.close()
  expect([closes, warn].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})
