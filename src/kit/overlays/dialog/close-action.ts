import { announcePending } from '#kit/core/state/announce-pending.ts'
import { eventSource, type ChangeSource } from '#kit/core/state/change-source.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { showsError } from '#kit/core/parts/part-lookups.ts'
import { runAction } from '#kit/core/state/run-action.ts'
import type { OpenRequests } from '../popup/open-requests.ts'

export type CloseAction = (event: Event, details: { readonly source: ChangeSource }) => unknown
export type CloseActionState = {
  open: boolean
  /** The key of the close part whose action is running. */
  pending: string | null
  /** What the last action of each close part failed with. */
  errors: { readonly [key: string]: unknown }
}
/** Always the same, so that opening a dialog without errors changes nothing. */
export const NO_ERRORS: CloseActionState['errors'] = {}

type CloseProps = { readonly value?: string; readonly action?: CloseAction }
type Context = ComponentContext<{ pendingAnnouncement: 'string' }, CloseActionState>

/** Closes a dialog by its close parts: at once, or when what they do has succeeded. */
export function createCloseActions(context: Context, hide: OpenRequests['hide']) {
  const { store } = context
  let closes = 0
  let isAnnouncing = false

  const run = (key: string, { value, action }: CloseProps, event: Event) => {
    const opening = closes
    const isSameOpening = () => opening === closes
    const { [key]: _, ...errors } = store.get().errors
    let hasWaited = false
    store.set({ errors })
    runAction(details => action?.(event, details), eventSource('action', event), {
      pending: pending => {
        hasWaited = true
        if (!isSameOpening()) return
        if (!isAnnouncing) announcePending(context, () => store.get().pending !== null)
        isAnnouncing = true
        store.set({ pending: pending ? key : null })
      },
      done: () => {
        if (isSameOpening()) hide({ reason: 'action', event: hasWaited ? undefined : event, returnValue: value })
      },
      failed: error => {
        if (isSameOpening()) store.set({ errors: { ...store.get().errors, [key]: error } })
      },
      isShown: () => isSameOpening() && showsError(context.parts(), 'close', key),
    })
  }
  return {
    press: (key: string, props: CloseProps, event: Event) => {
      const { open, pending } = store.get()
      if (!open || pending !== null) return
      if (props.action) run(key, props, event)
      else hide({ reason: 'close-press', event, returnValue: props.value })
    },
    /** What a running action gives doesn't concern a dialog that has closed or was opened anew. */
    openChanged: (open: boolean) => {
      if (open) return store.set({ errors: NO_ERRORS })
      closes++
      store.set({ pending: null })
    },
  }
}
export type CloseActions = ReturnType<typeof createCloseActions>
