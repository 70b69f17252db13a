import { eventSource } from '#kit/core/state/change-source.ts'
import { runAction } from '#kit/core/state/run-action.ts'
import type { Store } from '#kit/core/state/store.ts'
import { findItem } from './toast-items.ts'
import type { ToastPress } from './toast-record.ts'
import type { ToastButtonState, ToastState } from './toast-state.ts'

export type ToastButton = {
  readonly key: string
  readonly toast: string
  readonly reason: 'action' | 'close-press'
  readonly action: ToastPress | undefined
  /** Whether the toast closes once the action has succeeded. */
  readonly dismisses: boolean
}

/** Runs what a button of a toast does, then closes the toast. */
export function pressToastButton(
  store: Store<ToastState>,
  { key, toast, reason, action, dismisses }: ToastButton,
  event: Event,
  close: (id: string, reason: ToastButton['reason'], event: Event) => void,
) {
  if (store.get().buttons[key]?.pending) return event.preventDefault()
  const isThere = () => findItem(store.get().items, toast) !== undefined
  const setState = (state: ToastButtonState | undefined) => {
    const { [key]: _, ...buttons } = store.get().buttons
    store.set({ buttons: state && isThere() ? { ...buttons, [key]: state } : buttons })
  }
  const finish = () => {
    setState(undefined)
    if (dismisses) close(toast, reason, event)
  }
  if (!action) return finish()
  runAction(details => action(event, details), eventSource(reason, event), {
    pending: pending => setState({ toast, pending, error: undefined }),
    done: finish,
    failed: error => setState({ toast, pending: false, error }),
    isShown: isThere,
  })
}
