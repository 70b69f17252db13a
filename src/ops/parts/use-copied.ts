import { useEffect, useState } from 'react'

const COPIED_MS = 1500

/** Copies a text, and tells for a moment that it did. Where copying is refused, nothing is said. */
export function useCopied(text: string) {
  const [isCopied, setIsCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return undefined
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [isCopied])
  const copy = () =>
    navigator.clipboard.writeText(text).then(
      () => setIsCopied(true),
      () => setIsCopied(false),
    )
  return { isCopied, copy: () => void copy() }
}
