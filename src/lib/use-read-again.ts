import { useRef } from 'react'

/**
 * For who decides on what they have read: the function tells whether it still stands as it did when it was shown, or
 * when the function was asked last.
 */
export function useReadAgain(shown: string): () => boolean {
  const read = useRef(shown)
  return () => {
    const isRead = read.current === shown
    read.current = shown
    return isRead
  }
}
