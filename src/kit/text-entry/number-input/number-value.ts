import { type CommittedValue, createCommittedValue } from '#kit/behaviours/committed-value.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import type { numberInputOptions, NumberInputState, NumberValue } from './number-input-state.ts'

export type NumberInputContext = ComponentContext<typeof numberInputOptions, NumberInputState>
export type NumberValueControl = CommittedValue<NumberValue>

export const createNumberValue = (context: NumberInputContext): NumberValueControl =>
  createCommittedValue<NumberValue>(context, {
    field: () => context.element('hidden-input'),
    tells: ({ reason }) => reason !== 'reset',
  })
