import { announcePending } from '#kit/core/state/announce-pending.ts'
import { eventSource } from '#kit/core/state/change-source.ts'
import { runAction } from '#kit/core/state/run-action.ts'
import type { MenuInternal } from './menu-internal.ts'

/** Runs what the items of a menu do, and shows which are still at it and which failed. */
export function createMenuActions(menu: MenuInternal) {
  const { store } = menu
  const context = {
    store,
    options: () => menu.root.options(),
    onDestroy: (callback: () => void) => menu.onDestroy(callback),
  }
  let isAnnouncing = false

  const setPending = (key: string, pending: boolean) => {
    // Most menus never wait for anything.
    if (!isAnnouncing) announcePending(context, () => store.get().pending.length > 0)
    isAnnouncing = true
    const others = store.get().pending.filter(other => other !== key)
    store.set({ pending: pending ? [...others, key] : others })
  }

  return {
    isPending: (key: string) => store.get().pending.includes(key),
    /** What the action throws or rejects with stays as the key's error until it runs again. */
    run: (key: string, action: () => unknown, event: Event, done: () => void) => {
      if (store.get().error?.key === key) store.set({ error: null })
      runAction(action, eventSource('item-press', event), {
        pending: pending => setPending(key, pending),
        done,
        failed: reason => {
          store.set({ error: { key, reason } })
          menu.showNews()
        },
        isShown: () => menu.showsError(key),
      })
    },
  }
}
export type MenuActions = ReturnType<typeof createMenuActions>
