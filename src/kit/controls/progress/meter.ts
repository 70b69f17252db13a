import type { OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createRangeApi, rangeSlots } from './range-slots.ts'
import { finiteOr, rangeOptions, rangeSettings, type RangeState, valuePercent } from './range-value.ts'

const options = { ...rangeOptions, value: 'number' } as const

function fromOptions({ value, ...given }: OptionValues<typeof options>) {
  const settings = rangeSettings(given)
  return { ...settings, value: finiteOr(value, settings.min) }
}

/** Shows a measured value inside its range. */
export const meter = defineComponent({
  name: 'meter',
  options,
  state: (given): RangeState => ({ ...fromOptions(given), labels: 0, bound: false, pageLocale: null }),
  sync: fromOptions,
  api: context => createRangeApi(context),
  slots: define =>
    rangeSlots(define, {
      role: 'meter',
      property: '--meter-value',
      state: state => ({ value: state.value ?? state.min, percent: valuePercent(state) ?? 0 }),
    }),
  controlled: [],
})
