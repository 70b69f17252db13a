import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'
import { readAccelerator } from './accelerator.ts'

type Offered = 'isRegistered' | 'register' | 'unregister' | 'unregisterAll'

const shortcuts = new Map<string, () => void>()

export const globalShortcut = strict<Pick<Electron.GlobalShortcut, Offered>>('globalShortcut', {
  register(text, callback) {
    const shortcut = readAccelerator(text)
    if (shortcuts.has(shortcut) || desktop.taken.some(taken => readAccelerator(taken) === shortcut)) return false
    shortcuts.set(shortcut, callback)
    return true
  },
  isRegistered: text => shortcuts.has(readAccelerator(text)),
  unregister: text => void shortcuts.delete(readAccelerator(text)),
  unregisterAll: () => shortcuts.clear(),
})

export const registeredShortcuts = () => [...shortcuts.keys()]

export function pressShortcut(text: string): void {
  const callback = shortcuts.get(readAccelerator(text))
  if (!callback) throw new Error(`No shortcut ${text} is registered, only: ${registeredShortcuts().join(', ')}`)
  callback()
}
