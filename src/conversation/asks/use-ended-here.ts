import { useState } from 'react'

/** Whether something has ended before the person's eyes. What was over before is drawn, but not told. */
export function useEndedHere(isOpen: boolean): boolean {
  const [wasOpen, setWasOpen] = useState(isOpen)
  if (isOpen && !wasOpen) setWasOpen(true)
  return wasOpen && !isOpen
}
