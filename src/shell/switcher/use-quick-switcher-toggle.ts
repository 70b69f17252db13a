import { useEffect, useState } from 'react'
import type { Stop } from '#src/lib/listeners.ts'

/** Whether the quick switcher is open. Its keys open and close it. */
export function useQuickSwitcherToggle() {
  const [switching, setSwitching] = useState(false)
  useEffect(() => {
    let stop: Stop | undefined
    let hasEnded = false
    void import('./hear-switcher-keys.ts').then(({ hearSwitcherKeys }) => {
      if (!hasEnded) stop = hearSwitcherKeys(() => setSwitching(isOpen => !isOpen))
    })
    return () => {
      hasEnded = true
      stop?.()
    }
  }, [])
  return [switching, setSwitching] as const
}
