import { blockSelection } from '#kit/behaviours/block-selection.ts'
import type { DragTracker } from '#kit/behaviours/drag-tracker.ts'
import { stepSize } from '#kit/behaviours/numbers/key-step.ts'
import { type DragState, pastDragThreshold } from '#kit/behaviours/pointer-drag.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { NumberStepping } from './number-stepping.ts'
import type { NumberInputContext, NumberValueControl } from './number-value.ts'

export type ScrubOptions = { readonly orientation?: 'horizontal' | 'vertical'; readonly pixelsPerStep?: number }

const PIXELS_PER_STEP = 2

/** Changes the value while the pointer drags; the mouse pointer is locked, so that it never runs out of screen. */
export function createNumberScrubbing(
  context: NumberInputContext,
  value: NumberValueControl,
  stepping: NumberStepping,
  tracker: DragTracker,
) {
  const { store } = context

  return (area: HTMLElement, down: PointerEvent, { orientation, pixelsPerStep = 0 }: ScrubOptions) => {
    if (!tracker.accepts(down) || isLocked(store.get())) return
    const pixels = pixelsPerStep > 0 ? pixelsPerStep : PIXELS_PER_STEP
    let hasMoved = false
    /** The way that hasn't made a whole step yet. */
    let rest = 0
    down.preventDefault()
    const allowSelection = blockSelection(area.ownerDocument)
    store.set({ scrubbing: true })
    tracker.start(area, down, {
      lock: true,
      onMove: drag => {
        const { movementX, movementY, x, y, event } = drag
        hasMoved ||= pastDragThreshold(x - down.clientX, y - down.clientY)
        if (drag.locked) store.set({ cursor: movedCursor(store.get().cursor, drag) })
        rest += orientation === 'vertical' ? -movementY : movementX
        const steps = Math.trunc(rest / pixels)
        if (steps === 0) return
        rest -= steps * pixels
        stepping.move(steps, stepSize(event), { reason: 'scrub', event })
      },
      onEnd: (event, isCancelled) => {
        allowSelection()
        store.set({ scrubbing: false, cursor: null })
        value.commit(event)
        const control = context.element('control')
        if (hasMoved || isCancelled || !(control instanceof HTMLInputElement)) return
        control.focus()
        control.select()
      },
    })
  }
}

/** A locked pointer has no place of its own; this one comes in again where it leaves the window. */
function movedCursor(cursor: { readonly x: number; readonly y: number } | null, drag: DragState) {
  const { x, y } = cursor ?? drag
  return { x: wrap(x + drag.movementX, innerWidth), y: wrap(y + drag.movementY, innerHeight) }
}
const wrap = (position: number, size: number) => ((position % size) + size) % size
