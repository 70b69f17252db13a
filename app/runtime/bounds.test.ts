import { BrowserWindow } from 'electron'
import { expect, test } from 'vitest'
import { control } from '#standin'
import { captureWindowBounds, readWindowBounds, reachable, windowOptionsFromBounds } from './bounds.ts'

const screen = { x: 0, y: 0, width: 1600, height: 1000 }
const stood = { x: 40, y: 60, width: 900, height: 700, maximized: false, fullScreen: false }

test.each([
  ['99 of its 400 px are there', { x: 1501, y: 0, width: 400, height: 300 }, false],
  ['100 of them are', { x: 1500, y: 0, width: 400, height: 300 }, true],
  ['a narrow one is there whole', { x: 1520, y: 0, width: 80, height: 300 }, true],
  ['its display is gone', { x: 5000, y: 0, width: 400, height: 300 }, false],
  ['only 49 px of its height are there', { x: 0, y: 951, width: 400, height: 300 }, false],
])('a window is reachable: %s', (_case, window, is) => {
  control.do.set({ displays: [screen] })
  expect(reachable(window)).toBe(is)
})

test('a window opens as it was closed', () => {
  const { x, y, width, height } = stood
  expect(windowOptionsFromBounds(stood, () => true)).toEqual({ x, y, width, height })
  expect(windowOptionsFromBounds({ ...stood, fullScreen: true }, () => false)).toEqual({
    width,
    height,
    fullscreen: true,
  })
  expect(windowOptionsFromBounds(readWindowBounds({ ...stood, x: null }))).toEqual({})
})

test('a full-screen window keeps the rectangle it had before', () => {
  const window = new BrowserWindow({ x: 40, y: 60, width: 900, height: 700, fullscreen: true })
  expect(captureWindowBounds(window, { ...stood, width: 500 })).toEqual({ ...stood, width: 500, fullScreen: true })
  window.setFullScreen(false)
  window.maximize()
  expect(captureWindowBounds(window, undefined)).toEqual({ ...stood, maximized: true })
  window.destroy()
})
