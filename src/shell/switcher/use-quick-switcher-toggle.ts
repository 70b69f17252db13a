import { useState } from 'react'
import { useHotkey } from '@tanstack/react-hotkeys'

/** Also while somebody writes, and others may hear of the keys, too. */
const everywhere = { ignoreInputs: false, stopPropagation: false } as const

/** Whether the quick switcher is open. Its keys open and close it. */
export function useQuickSwitcherToggle() {
  const [switching, setSwitching] = useState(false)
  const toggle = () => setSwitching(isOpen => !isOpen)
  useHotkey('Control+K', toggle, everywhere)
  useHotkey('Meta+K', toggle, everywhere)
  return [switching, setSwitching] as const
}
