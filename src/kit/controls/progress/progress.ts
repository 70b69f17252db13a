import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createRangeApi, rangeSlots } from './range-slots.ts'
import { finiteOr, rangeOptions, rangeSettings, type RangeState, valuePercent } from './range-value.ts'

const options = {
  ...rangeOptions,
  /** Nothing while nobody knows how much there is to do. */
  value: kind<number | null>('number'),
} as const

const fromOptions = ({ value, ...given }: OptionValues<typeof options>) => ({
  ...rangeSettings(given),
  value: value === null || value === undefined ? null : finiteOr(value, 0),
})

function statusOf({ value, max }: RangeState) {
  if (value === null) return 'indeterminate'
  return value >= max ? 'complete' : 'progressing'
}

/** Shows how far a task has got. */
export const progress = defineComponent({
  name: 'progress',
  options,
  state: (given): RangeState => ({ ...fromOptions(given), labels: 0, bound: false, pageLocale: null }),
  sync: fromOptions,
  api: context => createRangeApi(context),
  slots: define =>
    rangeSlots(define, {
      role: 'progressbar',
      property: '--progress-value',
      state: state => ({ value: state.value, percent: valuePercent(state), status: statusOf(state) }),
      attrs: state => ({ [`data-${statusOf(state)}`]: '' }),
    }),
  controlled: [],
})
