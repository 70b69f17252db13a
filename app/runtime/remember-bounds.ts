import type { BrowserWindow } from 'electron'
import { captureWindowBounds, readWindowBounds } from './bounds.ts'
import type { JsonFile } from './json-file.ts'

/** A window that is being dragged or sized moves at every frame. */
const SETTLE_MS = 250

/** Saves where the window stands whenever that changes. Gives the function that forgets a save still to come. */
export function rememberBounds(window: BrowserWindow, name: string, file: JsonFile): () => void {
  let timer: NodeJS.Timeout | undefined
  const save = () => {
    if (window.isDestroyed()) return
    try {
      file.set(name, captureWindowBounds(window, readWindowBounds(file.get(name))))
    } catch (error) {
      // A full disk must not keep the other listeners from hearing that the window closes.
      console.warn('[harborloom] where the window stands could not be saved', error)
    }
  }
  const saveSoon = () => {
    clearTimeout(timer)
    timer = setTimeout(save, SETTLE_MS)
  }

  window.on('enter-full-screen', save)
  window.on('leave-full-screen', save)
  window.on('maximize', save)
  window.on('unmaximize', save)
  window.on('close', save)
  window.on('resize', saveSoon)
  window.on('move', saveSoon)
  return () => clearTimeout(timer)
}
