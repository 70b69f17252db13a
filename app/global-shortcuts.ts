import { globalShortcut } from 'electron'
import type { Command } from '#bridge/command.ts'
import type { Settings } from '#bridge/settings.ts'

/** The settings that hold a shortcut for the voice call, and what each asks of the page. */
export const CALL_SHORTCUTS = {
  muteShortcut: 'toggle-mute',
  deafenShortcut: 'toggle-deafen',
  disconnectShortcut: 'disconnect',
  cameraShortcut: 'toggle-camera',
} as const

export type CallShortcut = keyof typeof CALL_SHORTCUTS
type Shortcut = { readonly accelerator: string; readonly type: (typeof CALL_SHORTCUTS)[CallShortcut] }

/** The person may have left some of them empty. */
export const callShortcutsOf = (settings: Settings): Shortcut[] =>
  (Object.keys(CALL_SHORTCUTS) as CallShortcut[])
    .map(name => ({ accelerator: settings[name], type: CALL_SHORTCUTS[name] }))
    .filter(({ accelerator }) => accelerator)

/** Lets these shortcuts, and no others, control a voice call, whichever application has the focus. */
export function registerShortcuts(shortcuts: readonly Shortcut[], send: (command: Command) => void): void {
  globalShortcut.unregisterAll()
  for (const { accelerator, type } of shortcuts) {
    try {
      if (globalShortcut.register(accelerator, () => send({ type }))) continue
      console.warn(`[harborloom] shortcut ${accelerator} is taken by another app`)
    } catch {
      console.warn(`[harborloom] ${accelerator} isn't a valid shortcut`)
    }
  }
}
