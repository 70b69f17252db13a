import { useEffect, useRef } from 'react'

/**
 * For who decides on what they have read: the function tells whether it still stands as it did when it was shown, or
 * when the function was asked last. A change that has been there for `noticedMs` counts as read.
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
