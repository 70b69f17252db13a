import { batchSet, holdFlag } from '#kit/behaviours/batch-set.ts'
import { readLocale } from '#kit/behaviours/locale.ts'
import { clamp } from '#kit/behaviours/numbers/step-grid.ts'
import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'
import { formatValueText, percentStyle, type RangeState, valueTextLabel } from './range-value.ts'

export type RangeApi = ReturnType<typeof createRangeApi>

export function createRangeApi({ store }: { readonly store: Store<RangeState> }) {
  const count = (change: 1 | -1) =>
    batchSet(store, partial => {
      partial.labels = (partial.labels ?? store.get().labels) + change
    })
  return {
    internal: {
      /** Counts a label part until the result is called. */
      label: () => {
        count(1)
        return () => count(-1)
      },
    },
  }
}

type Look<PartState extends object> = {
  readonly role: 'progressbar' | 'meter'
  /** The custom property that tells styles the percentage. */
  readonly property: string
  readonly state: (state: RangeState) => PartState
  readonly attrs?: (state: RangeState) => Attributes
}

/** The parts of everything that shows a value in a range. */
export function rangeSlots<PartState extends object>(
  define: DefineSlot<RangeState, RangeApi>,
  { role, property, state: partState, attrs = () => ({}) }: Look<PartState>,
) {
  return {
    root: define({
      role,
      state: partState,
      attrs: (state, { id }) => {
        const { value, min, max, labels, bound } = state
        const percent = percentStyle(state)
        return {
          'aria-valuemin': String(min),
          'aria-valuemax': String(max),
          'aria-valuenow': value === null ? null : String(clamp(value, min, max)),
          'aria-valuetext': valueTextLabel(state),
          'aria-labelledby': labels > 0 || !bound ? `${id}-label` : null,
          style: percent && `${property}:${percent}`,
          ...attrs(state),
        }
      },
      bind: (element, { store }) => {
        readLocale(element, pageLocale => store.set({ pageLocale }))
        return holdFlag(store, 'bound')
      },
    }),
    track: define({ state: partState, attrs }),
    indicator: define({
      state: partState,
      attrs: state => {
        const percent = percentStyle(state)
        return { style: percent && `inset-inline-start:0;width:${percent}`, ...attrs(state) }
      },
    }),
    label: define({
      state: partState,
      attrs: (state, { id }) => ({ id: `${id}-label`, ...attrs(state) }),
      bind: (_, { api }) => api.internal.label(),
    }),
    value: define({
      state: state => ({ ...partState(state), text: formatValueText(state) }),
      attrs: state => ({ 'aria-hidden': 'true', ...attrs(state) }),
    }),
  }
}
