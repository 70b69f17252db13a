import type { DragTracker } from '#kit/behaviours/drag-tracker.ts'
import { isRtl } from '#kit/core/input/page.ts'
import { isPointerOverText } from './pointer-over-text.ts'
import { type SwipeDirection, trackSwipe } from './swipe.ts'
import type { ToastState } from './toast-state.ts'

export type ToastSwipe = {
  readonly onSwiping: (isSwiping: boolean) => void
  /** False when the toast refused to close. */
  readonly close: (event: PointerEvent) => boolean
}

/** Lets a press on a toast become a swipe that dismisses it. */
export function swipeToast(
  tracker: DragTracker,
  root: HTMLElement,
  down: PointerEvent,
  placement: Pick<ToastState, 'side' | 'align'>,
  { onSwiping, close }: ToastSwipe,
) {
  if (!tracker.accepts(down) || isInEditable(down.target)) return
  if (down.pointerType === 'mouse' && isPointerOverText(down)) return
  const setOffset = (x: string, y: string) => {
    root.style.setProperty('--toast-swipe-x', x)
    root.style.setProperty('--toast-swipe-y', y)
  }
  trackSwipe(tracker, root, down, swipeDirections(placement, isRtl(root)), {
    onStart: () => {
      root.ownerDocument.getSelection()?.removeAllRanges()
      root.setAttribute('data-swiping', '')
      onSwiping(true)
    },
    onMove: ({ x, y }) => setOffset(`${x}px`, `${y}px`),
    onEnd: (direction, event) => {
      root.removeAttribute('data-swiping')
      onSwiping(false)
      // The toast begins to leave as it closes, and leaves in the direction.
      if (direction) root.setAttribute('data-swipe-direction', direction)
      if (direction && close(event)) return
      root.removeAttribute('data-swipe-direction')
      setOffset('', '')
    },
  })
}

/** Toasts leave over the edges of the window that they lie at. */
export function swipeDirections(
  { side, align }: Pick<ToastState, 'side' | 'align'>,
  rtl: boolean,
): readonly SwipeDirection[] {
  const over = side === 'top' ? 'up' : 'down'
  if (align === 'center') return [over]
  return [over, (align === 'end') === rtl ? 'left' : 'right']
}

const isInEditable = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.closest('input, textarea, select') !== null)
