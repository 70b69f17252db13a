import { useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { useIsShown } from '#src/lib/use-effects.ts'

/** Why a form couldn't do what it was asked for. Whoever has left it by then is told in a notice. */
export function useFormError(isOpen = true): readonly [error: string, tell: (error: string) => void] {
  const [error, setError] = useState('')
  const isShown = useIsShown(isOpen)
  const tell = (text: string) => {
    if (isShown()) setError(text)
    else if (text) defaultToaster.error(text)
  }
  return [error, tell]
}
