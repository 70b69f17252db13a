import { failureMessage } from '#src/backend/failure-message.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { useBusy } from './use-busy.ts'
import { useFormError } from './use-form-error.ts'

/**
 * Does what a dialog is for, and closes it then. It can be left before: the answer closes nothing any more, and a failure
 * comes as a notice.
 */
export function useDialogWork<Args extends readonly unknown[]>(
  work: (...args: Args) => Promise<unknown>,
  { failure, onClose }: { readonly failure: string; readonly onClose: () => void },
) {
  const isShown = useIsShown()
  const [error, setError] = useFormError()
  const [isBusy, run] = useBusy(async (...args: Args) => {
    setError('')
    try {
      await work(...args)
      if (isShown()) onClose()
    } catch (reason) {
      setError(failureMessage(reason, failure))
    }
  })
  return { isBusy, error, setError, run }
}
