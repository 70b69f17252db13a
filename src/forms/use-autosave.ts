import { useEffect } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { lostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { COULD_NOT_SAVE, type EditOptions, useEdit } from './use-edit.ts'

/** One value that saves itself when the person has finished with it. Whoever has left it by then is told of a failure. */
export function useAutosave<Value>(options: EditOptions<Value>) {
  const { place, onSave } = options
  const isShown = useIsShown()
  const edit = useEdit({
    ...options,
    async onSave(value) {
      try {
        await onSave(value)
      } catch (failure) {
        const isOffered = lostDrafts.get().some(({ key }) => key === place)
        if (!isShown() && !isOffered) defaultToaster.error(failureMessage(failure, COULD_NOT_SAVE))
        throw failure
      }
    },
  })
  const { leave } = useSteady({
    leave() {
      if (!Object.is(edit.draft, edit.base) && edit.status !== 'saving') edit.saveDraft()
    },
  })
  // A field that goes with its screen is never blurred.
  useEffect(() => leave, [leave])
  return edit
}
