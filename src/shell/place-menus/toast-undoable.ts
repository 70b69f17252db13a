import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { toastFailure } from '#src/backend/backend.ts'

/** Puts something into one of two states, and offers to put it back. */
export async function toastUndoable(
  set: (value: boolean) => Promise<unknown>,
  value: boolean,
  textOf: (value: boolean) => string,
): Promise<void> {
  const isDone = await toastFailure(set(value).then(() => true))
  if (!isDone) return
  const undo = { label: 'Undo', onAction: () => void toastUndoable(set, !value, textOf) }
  defaultToaster.success({ title: textOf(value), action: undo })
}
