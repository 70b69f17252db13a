import { createHoldRepeat } from '#kit/behaviours/hold-repeat.ts'
import type { DragTracker } from '#kit/behaviours/drag-tracker.ts'
import { keyStep, stepSize } from '#kit/behaviours/numbers/key-step.ts'
import { alignedMax, applyKeyStep, type StepSize } from '#kit/behaviours/numbers/step-grid.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { canStep, type Direction } from './number-input-state.ts'
import type { NumberTyping } from './number-typing.ts'
import type { NumberInputContext, NumberValueControl } from './number-value.ts'

/** Steps the value by keys, by the wheel and by buttons. */
export function createNumberStepping(
  context: NumberInputContext,
  value: NumberValueControl,
  typing: NumberTyping,
  tracker: DragTracker,
) {
  const { store } = context

  /** Moves by whole steps, and shows what came of it. */
  const move = (steps: number, size: StepSize, request: ChangeRequest): boolean => {
    const state = store.get()
    if (!canStep(state, steps < 0 ? -1 : 1, size)) return false
    const isChanged = value.change(applyKeyStep(typing.number(), { direction: steps, size }, state), request)
    typing.showValue()
    return isChanged
  }
  const moveToBound = (bound: 'min' | 'max', event: KeyboardEvent) => {
    const state = store.get()
    const target = bound === 'min' ? state.min : alignedMax(state)
    if (!Number.isFinite(target) || isLocked(state)) return
    event.preventDefault()
    value.change(target, { reason: 'step-key', event })
    typing.showValue()
  }
  const press = (way: Direction, event: Event) => {
    const size = 'shiftKey' in event && event.shiftKey ? 'large' : 'step'
    move(way, size, { reason: way > 0 ? 'increment-press' : 'decrement-press', event })
  }

  return {
    move,
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key === 'Enter') typing.commitText(event)
      if (event.ctrlKey || event.metaKey) return
      const step = keyStep(event, { arrows: 'vertical' })
      if (!step || (event.altKey && !event.key.startsWith('Arrow'))) return
      if ('bound' in step) return moveToBound(step.bound, event)
      event.preventDefault()
      move(step.direction, step.size, { reason: 'step-key', event })
    },
    /** A key that is held steps often and commits once. */
    onKeyUp: (event: KeyboardEvent) => value.commitIf('step-key', event),
    onWheel: (event: WheelEvent, field: HTMLElement) => {
      const way = wheelDirection(event)
      if (!store.get().wheel || !way || event.ctrlKey || !field.matches(':focus')) return
      event.preventDefault()
      move(way, stepSize(event), { reason: 'wheel', event })
      value.commitSoon(event)
    },
    /** A click by the keyboard or by assistive technology; a pointer has stepped while it was down. */
    onClick: (way: Direction, event: MouseEvent) => {
      if (event.detail > 0) return
      press(way, event)
      value.commit(event)
    },
    bindButton: (button: HTMLElement, way: Direction, disabled: () => boolean) =>
      createHoldRepeat(button, {
        keys: [],
        disabled,
        onPress: ({ event, input }) => {
          if (!('pointerId' in event) || !tracker.accepts(event) || !canStep(store.get(), way)) return false
          event.preventDefault()
          const control = context.element('control')
          if (input === 'mouse' && control) focusByKit(control)
          return true
        },
        onStep: ({ event }) => {
          press(way, event)
          return canStep(store.get(), way)
        },
        onEnd: ({ event }) => value.commit(event),
      }),
  }
}
export type NumberStepping = ReturnType<typeof createNumberStepping>

function wheelDirection({ deltaX, deltaY, shiftKey }: WheelEvent): Direction | 0 {
  // With Shift, a mouse's wheel turns sideways.
  const delta = shiftKey && deltaY === 0 ? deltaX : Math.abs(deltaX) > Math.abs(deltaY) ? 0 : deltaY
  return delta === 0 ? 0 : delta < 0 ? 1 : -1
}
