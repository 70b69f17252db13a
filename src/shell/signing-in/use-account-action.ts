import { useState } from 'react'
import { useBusy } from '#src/forms/use-busy.ts'
import { failureText, type FailureTexts } from './account-failures.ts'

/** Runs one account operation at a time, and says why the last one failed. */
export function useAccountAction() {
  const [error, setError] = useState('')
  const [isBusy, run] = useBusy(async (texts: FailureTexts, action: () => Promise<void>) => {
    setError('')
    try {
      await action()
    } catch (failure) {
      setError(failureText(failure, texts))
    }
  })
  return { isBusy, error, setError, run }
}
