import { getHotkeyManager } from '@tanstack/react-hotkeys'
import type { Stop } from '#src/lib/listeners.ts'

/** Also while somebody writes, and others may hear of the keys, too. */
const everywhere = { ignoreInputs: false, stopPropagation: false } as const

export function hearSwitcherKeys(onPress: () => void): Stop {
  const keys = (['Control+K', 'Meta+K'] as const).map(key => getHotkeyManager().register(key, onPress, everywhere))
  return () => {
    for (const key of keys) key.unregister()
  }
}
