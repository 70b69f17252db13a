import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { enterFresh } from '#kit/behaviours/transitions.ts'
import { announcePending } from '#kit/core/state/announce-pending.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { writeAttrs } from '#kit/core/parts/write-attributes.ts'
import { watchNaturalHeight } from './natural-height.ts'
import { createToastAnnouncements } from './toast-announcements.ts'
import { pressToastButton, type ToastButton } from './toast-buttons.ts'
import { createToastConnection } from './toast-connection.ts'
import { createToastFocus } from './toast-focus.ts'
import { findItem } from './toast-items.ts'
import { createToastLayout } from './toast-layout.ts'
import { bindToastRegion } from './toast-region-element.ts'
import type { ToastContext } from './toast-state.ts'
import { swipeToast } from './toast-swipe.ts'
import { createToastTimers } from './toast-timers.ts'
import { toasterInternals } from './toaster.ts'

/** The api of a toast region. */
export function createToastApi(context: ToastContext) {
  const { store } = context
  const close = (id: string, reason: ChangeReason, event?: Event): boolean =>
    toasterInternals(store.get().toaster).close(id, reason, event)
  const timers = createToastTimers(id => close(id, 'timeout'))
  const focus = createToastFocus(context)
  const layout = createToastLayout(context)
  const announcements = createToastAnnouncements(context)
  const connect = createToastConnection(context, { timers, announcements, layout, onLeave: focus.leave })
  const tracker = createDragTracker(callback => context.onDestroy(callback))
  announcePending(context, () => Object.values(store.get().buttons).some(button => button.pending))

  /** Names the toast after its title and its description. */
  const relabel = (id: string) => {
    const root = context.element('root', id)
    const idOf = (slot: string) => {
      const part = context.element(slot, id)
      return part && !part.hidden ? part.id : null
    }
    if (root) writeAttrs(root, { 'aria-labelledby': idOf('title'), 'aria-describedby': idOf('description') }, 'toast')
  }
  const onPointerDown = (id: string, root: HTMLElement, down: PointerEvent) => {
    const item = findItem(store.get().items, id)
    if (!item || item.toast.dismissible === false) return
    swipeToast(tracker, root, down, store.get(), {
      onSwiping: isSwiping => (isSwiping ? timers.pause('swipe') : timers.resume('swipe')),
      close: event => close(id, 'swipe', event),
    })
  }

  return {
    /** Moves focus to the toasts, or back from them. */
    focus: focus.toggle,
    pause: timers.pause,
    resume: timers.resume,
    internal: {
      close,
      relabel,
      keydown: focus.keydown,
      press: (button: ToastButton, event: Event) => pressToastButton(store, button, event, close),
      bindRegion: (element: HTMLElement) => bindToastRegion(context, element, { timers, focus, connect }),
      bindToast: (element: HTMLElement, id: string): (() => void) => {
        const isLeaving = () => findItem(store.get().items, id)?.leaving !== false
        const follow = (down: PointerEvent) => onPointerDown(id, element, down)
        const cancelEnter = isLeaving() ? undefined : enterFresh(element)
        const stopMeasuring = watchNaturalHeight(element, height => {
          if (!isLeaving()) layout.measured(id, height)
        })
        element.addEventListener('pointerdown', follow)
        relabel(id)
        return () => {
          element.removeEventListener('pointerdown', follow)
          stopMeasuring()
          cancelEnter?.()
          layout.forget(id)
        }
      },
    },
  }
}
