import type { Change, ChangeRequest } from '#kit/core/state/change.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { PopupState } from './popup-state.ts'

/** Keeps which trigger owns the popup, and what that trigger hands to it. */
export function triggerPayload(store: Store<PopupState>, change: Change<PopupState>) {
  const handOver = (trigger: string | undefined, payload: unknown, request: ChangeRequest) => {
    if (trigger !== undefined) store.set({ trigger })
    change('payload', payload, request)
  }
  return {
    handOver,
    /** The result takes it back, if the popup doesn't open after all. */
    opening: (trigger: string | undefined, payload: unknown, request: ChangeRequest): (() => void) => {
      const previous = store.get()
      handOver(trigger, payload, request)
      return () => store.set({ trigger: previous.trigger, payload: previous.payload })
    },
    reopening: (payload: unknown, request: ChangeRequest) => change('payload', payload, request),
  }
}
export type TriggerPayload = ReturnType<typeof triggerPayload>
