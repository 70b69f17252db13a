import { useLayoutEffect, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { findTexts } from '#src/host/drafts/text-records.ts'
import { sessionSignal } from '#src/lib/session-scope.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { type EditOptions, useEdit } from './use-edit.ts'

type AutosaveOptions<Value> = EditOptions<Value> & {
  /** As the person knows the field. Read while that is on the page. */
  readonly readName: () => string
}

/** One value that saves itself when the person has finished with it. Whoever has left it by then is told of a failure. */
export function useAutosave<Value>(options: AutosaveOptions<Value>) {
  const { place, onSave, readName } = options
  const isShown = useIsShown()
  const edit = useEdit({
    ...options,
    async onSave(value, requestId) {
      const name = readName()
      try {
        await onSave(value, requestId)
      } catch (failure) {
        const isOffered = findTexts(isLost).some(text => text.place === place)
        const reason = saveFailureText(failure).replace(/^Couldn’t save\. /, '')
        if (!isShown() && !isOffered) defaultToaster.error({ title: `Couldn’t save “${name}”`, description: reason })
        throw failure
      }
    },
  })
  const [session] = useState(sessionSignal)
  const { leave } = useSteady({
    leave() {
      if (session.aborted) return // the text stays with its person
      if (!Object.is(edit.draft, edit.base) && edit.status !== 'saving') edit.saveDraft()
    },
  })
  // A field that goes with its screen is never blurred.
  useLayoutEffect(() => leave, [leave])
  return edit
}
