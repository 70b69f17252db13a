import { isTextEntry } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import { scrollsUpInside } from '../scrolls-up-inside.ts'
import { edgesOf, overflowOf } from './axis-geometry.ts'
import type { ScrollAreaState } from './scroll-area-state.ts'
import type { ScrollViewport } from './scroll-viewport.ts'

/** The part of the rest that a smooth way to the end covers in each frame. */
const EASING = 1 / 5
const LEAVING_KEYS = new Set(['ArrowUp', 'PageUp', 'Home'])

/** Keeps the vertical end in view while the content grows, until the person leaves it. */
export function createEndSticking(store: Store<ScrollAreaState>, view: ScrollViewport, update: () => void) {
  /** Where the view was put last; reaching that isn't scrolling. */
  let ownPosition: number | undefined
  let easing: number | undefined
  let isHeld = false
  let touchedAt: number | undefined

  const isOn = () => store.get().stickToEnd && store.get().sticking
  const stopEasing = () => {
    if (easing !== undefined) cancelAnimationFrame(easing)
    easing = undefined
  }
  const apply = () => {
    if (!isOn() || store.get().dragging || isHeld || touchedAt !== undefined || easing !== undefined) return
    view.measure()
    const metrics = view.metrics('y')
    if (edgesOf(metrics).atEnd) return
    ownPosition = overflowOf(metrics)
    view.scroll('y', ownPosition)
  }
  const ease = () => {
    easing = undefined
    view.measure()
    const { atEnd, after, before } = edgesOf(view.metrics('y'))
    if (atEnd) return update()
    view.scroll('y', before + Math.max(1, after * EASING))
    easing = requestAnimationFrame(ease)
  }
  const release = () => {
    stopEasing()
    if (isOn() && !edgesOf(view.metrics('y')).atStart) store.set({ sticking: false })
  }
  const letGo = () => {
    isHeld = false
    touchedAt = undefined
    update()
  }

  return {
    apply,
    release,
    stopEasing,
    /** Glides to the end, however much that moves away meanwhile. */
    ease: () => {
      stopEasing()
      ease()
    },
    isOwn: (position: number) => ownPosition !== undefined && Math.abs(position - ownPosition) <= 1,
    /** Whether the end is held after the view has moved down by the distance. */
    after: (distance: number, atEnd: boolean): boolean => {
      const { stickToEnd, sticking } = store.get()
      if (!stickToEnd) return sticking
      return sticking ? atEnd || distance >= 0 : atEnd && distance > 0
    },
    /** Watches for signs that the person leaves the end, or holds on to what is there. */
    watch: (viewport: HTMLElement, signal: AbortSignal) => {
      const leave = ({ target }: Event) => {
        if (!scrollsUpInside(target, viewport)) release()
      }
      const passive = { passive: true, signal }
      viewport.addEventListener('wheel', event => (event.deltaY < 0 ? leave(event) : stopEasing()), passive)
      viewport.addEventListener('keydown', event => leadsUp(event) && leave(event), { signal })
      viewport.addEventListener(
        'touchstart',
        ({ touches }) => {
          touchedAt ??= touches[0]?.clientY
        },
        passive,
      )
      viewport.addEventListener(
        'touchmove',
        event => {
          const y = event.touches[0]?.clientY
          if (y !== undefined && touchedAt !== undefined && y > touchedAt) leave(event)
        },
        passive,
      )
      viewport.addEventListener('touchend', letGo, passive)
      viewport.addEventListener('touchcancel', letGo, passive)
      viewport.addEventListener(
        'pointerdown',
        ({ button, pointerType }) => {
          if (button !== 0 || pointerType === 'touch') return
          isHeld = true
          stopEasing()
        },
        { signal },
      )
      const capture = { capture: true, signal }
      const onRelease = () => {
        if (isHeld) letGo()
      }
      viewport.ownerDocument.defaultView?.addEventListener('pointerup', onRelease, capture)
      viewport.ownerDocument.defaultView?.addEventListener('pointercancel', onRelease, capture)
    },
  }
}
export type EndSticking = ReturnType<typeof createEndSticking>

function leadsUp(event: KeyboardEvent): boolean {
  if (event.defaultPrevented || (event.target instanceof Element && isTextEntry(event.target))) return false
  return LEAVING_KEYS.has(event.key) || (event.key === ' ' && event.shiftKey)
}
