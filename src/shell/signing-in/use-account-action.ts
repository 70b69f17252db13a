import { useBusy } from '#src/forms/use-busy.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { failureText, type FailureTexts } from './account-failures.ts'

/** Runs one account operation at a time, and says why the last one failed. */
export function useAccountAction() {
  const [error, setError] = useFormError()
  const [busy, run] = useBusy(async (texts: FailureTexts, action: () => Promise<void>) => {
    setError('')
    try {
      await action()
    } catch (failure) {
      setError(failureText(failure, texts))
    }
  })
  return { progress: { busy, error }, setError, run }
}
