import { useState } from 'react'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { SWITCHER_KEYS } from '#src/places/finder/switcher-keys.ts'

/** Whether the quick switcher is open. Its keys open it; once it is there, its dialog has them. */
export function useQuickSwitcherToggle() {
  const [switching, setSwitching] = useState(false)
  useShortcut(SWITCHER_KEYS, () => setSwitching(true))
  return [switching, setSwitching] as const
}
