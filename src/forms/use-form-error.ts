import { useEffect, useRef, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'

/** Why a form couldn't do what it was asked for. Whoever has left it by then is told in a notice. */
export function useFormError(): readonly [error: string, tell: (error: string) => void] {
  const [error, setError] = useState('')
  const isThere = useRef(false)
  useEffect(() => {
    isThere.current = true
    return () => void (isThere.current = false)
  }, [])
  const tell = (text: string) => {
    if (isThere.current) setError(text)
    else if (text) defaultToaster.error(text)
  }
  return [error, tell]
}
