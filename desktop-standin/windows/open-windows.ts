import { strict } from '../strict.ts'
import type { BrowserWindow } from './browser-window.ts'

/** The windows that exist, in the order in which they were made. */
export const openWindows = new Set<BrowserWindow>()

export const focusedWindow = () => [...openWindows].find(window => window.isFocused())

const getAllWebContents = () => [...openWindows].map(window => window.webContents)

export const webContents = strict('webContents', {
  getAllWebContents,
  getFocusedWebContents: () => focusedWindow()?.webContents ?? null,
  fromId: (id: number) => getAllWebContents().find(contents => contents.id === id),
})
