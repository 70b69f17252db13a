import type { createToastAnnouncements } from './toast-announcements.ts'
import { createToastExits } from './toast-exits.ts'
import { nextItems, visibleItems } from './toast-items.ts'
import type { createToastLayout } from './toast-layout.ts'
import { isToastPending, type ToastContext } from './toast-state.ts'
import type { createToastTimers } from './toast-timers.ts'
import { toasterInternals } from './toaster.ts'

type Followers = {
  readonly timers: ReturnType<typeof createToastTimers>
  readonly announcements: ReturnType<typeof createToastAnnouncements>
  readonly layout: ReturnType<typeof createToastLayout>
  readonly onLeave: (root: HTMLElement) => void
}

/** Keeps the region in step with its toaster for as long as it has an element. */
export function createToastConnection(context: ToastContext, { timers, announcements, layout, onLeave }: Followers) {
  const { store } = context
  const isPlaced = context.options().placed ?? true
  const exits = createToastExits(context, onLeave)
  /** An element may be taken over by another one before it is let go. */
  let connections = 0
  let disconnect = () => {}

  const countDown = () => {
    const state = store.get()
    const visible = visibleItems(state.items).map(({ toast: { id, version, duration } }) => ({
      id,
      version,
      duration,
      held: isToastPending(state, id),
    }))
    timers.update(visible, new Set(state.toaster.toasts().map(({ id }) => id)))
  }
  const sync = () => {
    const { toaster, maxVisible, items } = store.get()
    const toasts = toaster.toasts()
    store.set({ items: nextItems(items, toasts, maxVisible) })
    countDown()
    announcements.update(toasts.slice(0, maxVisible))
  }
  const follow = () => {
    const { toaster } = store.get()
    const detach = toasterInternals(toaster).attachRegion(isPlaced)
    const stop = toaster.subscribe(sync)
    sync()
    return () => {
      stop()
      detach()
    }
  }
  const start = () => {
    let unfollow = () => {}
    const stop = store.subscribe((_liveOnly, _quiet, changed) => {
      if (changed.includes('toaster')) {
        unfollow()
        unfollow = follow()
      } else if (changed.includes('maxVisible')) sync()
      if (changed.includes('buttons')) countDown()
      if (changed.includes('items')) {
        exits.update()
        layout.write()
      }
    })
    unfollow = follow()
    layout.write()
    timers.resume('detached')
    return () => {
      stop()
      unfollow()
      timers.pause('detached')
    }
  }

  timers.pause('detached')
  context.onDestroy(() => {
    disconnect()
    exits.cancelAll()
    announcements.stop()
    timers.destroy()
  })
  return () => {
    if (++connections === 1) disconnect = start()
    return () => {
      if (--connections > 0) return
      disconnect()
      disconnect = () => {}
    }
  }
}
