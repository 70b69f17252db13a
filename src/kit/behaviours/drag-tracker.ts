import { onLostTouch } from './lost-touch.ts'
import {
  type DragOptions,
  isReleasedMouse,
  isSecondaryPointer,
  pastDragThreshold,
  preventNativeDrag,
  trackPointerDrag,
} from './pointer-drag.ts'
import { suppressClick } from './suppress-click.ts'

type PickOptions = DragOptions & {
  /** Whether the moves so far make a drag; nothing while that is open, and false leaves the gesture to the browser. */
  readonly pick: (event: PointerEvent) => boolean | undefined
  /** The pointer was released before that was clear. */
  readonly onTap?: (event: PointerEvent) => void
}
export type DragTracker = ReturnType<typeof createDragTracker>

/** Lets a component run one drag at a time. */
export function createDragTracker(onDestroy?: (callback: () => void) => void) {
  let active: { readonly down: PointerEvent; readonly cancel: () => void } | undefined
  const cancel = () => active?.cancel()

  /** Follows the pointer from the event on, which is the press or a later move. */
  const follow = (element: HTMLElement, down: PointerEvent, from: PointerEvent, options: DragOptions) => {
    const drag = {
      down,
      cancel: () => {
        stop()
        free()
        options.onEnd?.(down, true)
      },
    }
    const free = () => {
      if (active === drag) active = undefined
    }
    active = drag
    const stop = trackPointerDrag(element, from, {
      ...options,
      onStart:
        options.onStart &&
        (event => {
          const isAccepted = options.onStart?.(event)
          if (isAccepted === false) free()
          return isAccepted
        }),
      onEnd: (event, cancelled) => {
        free()
        options.onEnd?.(event, cancelled)
      },
    })
  }

  /** Waits for the pointer's first moves to tell what the gesture is. */
  const startOnMove = (element: HTMLElement, down: PointerEvent, { pick, onTap, ...options }: PickOptions) => {
    const document = element.ownerDocument
    const listening = new AbortController()
    const { signal } = listening
    const waiting = { down, cancel: () => stop() }
    const stop = () => {
      listening.abort()
      if (active === waiting) active = undefined
    }
    const onPointerMove = (event: PointerEvent) => {
      if (event.pointerId !== down.pointerId) return
      if (isReleasedMouse(event)) return stop()
      const isDrag = pick(event)
      if (isDrag === undefined) return
      stop()
      if (isDrag) follow(element, down, event, { ...options, onEnd: endPicked(event) })
    }
    /** The drag counts its way from where it was picked, the click from the press. */
    const endPicked =
      (picked: PointerEvent): DragOptions['onEnd'] =>
      (event, cancelled) => {
        const isClick = !cancelled && isFar(event, down) && !isFar(event, picked)
        if (isClick) suppressClick(document, false, event.pointerId)
        options.onEnd?.(event, cancelled)
      }

    active = waiting
    document.addEventListener('pointermove', onPointerMove, { signal })
    document.addEventListener('pointercancel', event => event.pointerId === down.pointerId && stop(), { signal })
    onLostTouch(down, stop, signal)
    preventNativeDrag(document, signal)
    document.addEventListener(
      'pointerup',
      event => {
        if (event.pointerId !== down.pointerId) return
        stop()
        onTap?.(event)
      },
      { signal },
    )
  }

  onDestroy?.(cancel)
  return {
    /** Whether a drag may follow from the press. One of the same pointer type that got stuck is cancelled. */
    accepts: (down: PointerEvent): boolean => {
      if (down.button !== 0 || isSecondaryPointer(down) || down.defaultPrevented) return false
      if (active && active.down !== down && active.down.pointerType === down.pointerType) cancel()
      return !active
    },
    start: (element: HTMLElement, down: PointerEvent, options: DragOptions) => follow(element, down, down, options),
    startOnMove,
    cancel,
  }
}

const isFar = (a: PointerEvent, b: PointerEvent) => pastDragThreshold(a.clientX - b.clientX, a.clientY - b.clientY)
