import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { snapToStep } from '#kit/behaviours/numbers/step-grid.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { finite, type NumberValue } from './number-input-state.ts'
import { createNumberScrubbing } from './number-scrubbing.ts'
import { createNumberStepping } from './number-stepping.ts'
import { createNumberTyping } from './number-typing.ts'
import { createNumberValue, type NumberInputContext } from './number-value.ts'

type StepRequest = ChangeCause & { readonly large?: boolean }

export function createNumberInputApi(context: NumberInputContext) {
  const { store } = context
  const tracker = createDragTracker(callback => context.onDestroy(callback))
  const value = createNumberValue(context)
  const typing = createNumberTyping(context, value)
  const stepping = createNumberStepping(context, value, typing, tracker)

  const step =
    (direction: 1 | -1) =>
    ({ reason = 'imperative', event, large = false }: StepRequest = {}) =>
      stepping.move(direction, large ? 'large' : 'step', { reason, event })

  return {
    getValue: (): NumberValue => store.get().value,
    setValue: (next: NumberValue, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
      const number = finite(next)
      return value.change(number === null ? null : snapToStep(number, store.get()), { reason, event })
    },
    increment: step(1),
    decrement: step(-1),
    focus: () => context.element('control')?.focus(),
    internal: {
      typing,
      stepping,
      scrub: createNumberScrubbing(context, value, stepping, tracker),
      reset: () => {
        const { value: given, defaultValue } = context.options()
        if (given === undefined || defaultValue !== undefined) {
          value.drop()
          value.change(store.get().initial, { reason: 'reset' })
          typing.showValue()
        }
        typing.write(context.element('control'))
      },
    },
  }
}
export type NumberInputApi = ReturnType<typeof createNumberInputApi>
