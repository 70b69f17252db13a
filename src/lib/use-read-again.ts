import { useEffect, useRef } from 'react'

/**
 * Guards a decision about a text: the function answers false, once, if the text has changed since the user saw it. A
 * change that has been there for `noticedMs` counts as seen.
 */
export function useReadAgain(shown: string, noticedMs?: number): () => boolean {
  const read = useRef(shown)
  useEffect(() => {
    if (noticedMs === undefined) return
    const timer = setTimeout(() => (read.current = shown), noticedMs)
    return () => clearTimeout(timer)
  }, [shown, noticedMs])
  return () => {
    const isRead = read.current === shown
    read.current = shown
    return isRead
  }
}
