import { useEffect, useRef, useState } from 'react'

/** Words fade in one after another, so that nobody sees that several came at once. */
const PACE_MS = 80

/** A text that is still being written, in steps: a fast writer would have the page draw it a hundred times a second. */
export function useSteadyText(text: string, isWriting: boolean): string {
  const [shown, setShown] = useState(text)
  const latest = useRef(text)
  useEffect(() => {
    latest.current = text
  }, [text])
  useEffect(() => {
    if (!isWriting) return undefined
    const timer = setInterval(() => setShown(latest.current), PACE_MS)
    return () => clearInterval(timer)
  }, [isWriting])
  return isWriting ? shown : text
}
