import { announcePending } from '#kit/core/state/announce-pending.ts'
import { eventSource, type ChangeSource } from '#kit/core/state/change-source.ts'
import type { ComponentContext, TypedKind } from '#kit/core/declaring/declaration.ts'
import { showsError } from '#kit/core/parts/part-lookups.ts'
import { runAction } from '#kit/core/state/run-action.ts'

export type PressState = {
  disabled: boolean
  /** A fieldset around the button disables it. */
  formDisabled: boolean
  pending: boolean
  /** What the last press failed with. */
  error: unknown
}
type Details = { readonly source: ChangeSource }
export type PressAction = (event: Event, details: Details) => unknown
type PressOptions = { action: TypedKind<PressAction>; pendingAnnouncement: 'string' }

/** The api of a button: a press runs its action, shows that it is pending and keeps its error. */
export function createPressApi(context: ComponentContext<PressOptions, PressState>) {
  const { store } = context
  let isAnnouncing = false
  const setPending = (pending: boolean) => {
    // Most buttons never wait for anything.
    if (!isAnnouncing) announcePending(context, () => store.get().pending)
    isAnnouncing = true
    store.set({ pending })
  }
  const press = (event: Event, action?: (details: Details) => unknown) => {
    const { disabled, formDisabled, pending } = store.get()
    if (disabled || formDisabled || pending) return event.preventDefault()
    const run = action ?? (details => context.options().action?.(event, details))
    store.set({ error: undefined })
    runAction(run, eventSource('action', event), {
      pending: setPending,
      done: () => {},
      failed: error => store.set({ error }),
      isShown: () => showsError(context.parts(), 'root'),
    })
  }
  return { internal: { press } }
}
