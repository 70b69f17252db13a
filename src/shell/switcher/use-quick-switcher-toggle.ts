import { useState } from 'react'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { isSearching } from '#src/host/arrival.ts'
import { isTyping } from '#src/lib/steps.ts'
import { SWITCHER_KEYS } from '#src/places/finder/switcher-keys.ts'

/** Whether the quick switcher is open. Its keys open it, also from before; once it is there, its dialog has them. */
export function useQuickSwitcherToggle() {
  // The rest of a word would lead elsewhere.
  const [switching, setSwitching] = useState(() => isSearching(SWITCHER_KEYS) && !isTyping())
  useShortcut(SWITCHER_KEYS, () => setSwitching(true))
  return [switching, setSwitching] as const
}
