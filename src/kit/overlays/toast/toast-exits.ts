import { exitThen } from '#kit/behaviours/transitions.ts'
import type { ToastContext } from './toast-state.ts'

/** Lets leaving toasts go by the page's transitions, then takes them out of the state. */
export function createToastExits(context: ToastContext, onLeave: (root: HTMLElement) => void) {
  const { store } = context
  /** What calls each exit off. */
  const exits = new Map<string, () => void>()

  const remove = (id: string) => {
    exits.delete(id)
    const { items, buttons } = store.get()
    store.set({
      items: items.filter(({ toast }) => toast.id !== id),
      buttons: Object.fromEntries(Object.entries(buttons).filter(([, button]) => button.toast !== id)),
    })
  }
  const begin = (id: string) => {
    const root = context.element('root', id)
    if (!root) {
      const timer = setTimeout(() => remove(id))
      exits.set(id, () => clearTimeout(timer))
      return
    }
    onLeave(root)
    // Without a transition the toast is gone before this call ends.
    exits.set(id, () => {})
    const cancel = exitThen(root, () => remove(id))
    if (exits.has(id)) exits.set(id, cancel)
  }
  const cancel = (id: string) => {
    exits.get(id)?.()
    exits.delete(id)
  }

  return {
    update: () => {
      for (const { toast, leaving } of store.get().items) {
        if (!leaving) cancel(toast.id)
        else if (!exits.has(toast.id)) begin(toast.id)
      }
    },
    cancelAll: () => [...exits.keys()].forEach(cancel),
  }
}
