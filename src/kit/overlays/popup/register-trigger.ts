import type { Store } from '#kit/core/state/store.ts'
import type { PopupState } from './popup-state.ts'

/** Gives the popup to the trigger unless another one has it; the result passes it on while the popup is closed. */
export function registerTrigger(
  store: Store<Pick<PopupState, 'trigger' | 'open'>>,
  key: string,
  next: () => string | undefined,
): () => void {
  if (store.get().trigger === null) store.set({ trigger: key })
  return () => {
    const { trigger, open } = store.get()
    if (trigger === key && !open) store.set({ trigger: next() ?? null })
  }
}
