import { useEffect } from 'react'
import { useSteady } from '#src/lib/use-steady.ts'
import { type EditOptions, useEdit } from './use-edit.ts'

/** One value that saves itself when the person has finished with it. */
export function useAutosave<Value>(options: EditOptions<Value>) {
  const edit = useEdit(options)
  const { leave } = useSteady({
    leave() {
      if (!Object.is(edit.draft, edit.base) && edit.status !== 'saving') edit.saveDraft()
    },
  })
  // A field that goes with its screen is never blurred.
  useEffect(() => leave, [leave])
  return edit
}
