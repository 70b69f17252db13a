import { type PopupContext, PopupInternal, type PopupSetup } from './popup-internal.ts'

/** The api of a popup component. Its parts use `internal`. */
export function createPopup(context: PopupContext, setup: PopupSetup) {
  const internal = new PopupInternal(context, setup)
  return {
    ...internal.control.api,
    getPayload: () => context.store.get().payload,
    /** Focuses the trigger. */
    focus: () => internal.trigger?.focus({ preventScroll: true }),
    internal,
  }
}
export type PopupApi = ReturnType<typeof createPopup>
