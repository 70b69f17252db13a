import { errorText } from '#src/lib/error-text.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { FormValues } from '../../format/view-fields.ts'
import type { Reading } from '../reading.ts'
import type { ViewReadings } from '../readings/view-readings.ts'
import { formValuesFromReading } from './form-values.ts'

export type FormState = {
  readonly values: FormValues
  /** A view that edits something needs a reading to begin with. */
  readonly ready: boolean
  /** Another one whenever the surface must forget what was entered into it. */
  readonly generation: number
  readonly loading: boolean
  /** What the form was filled from. It holds while somebody edits. */
  readonly baseline?: Reading
  readonly latest?: Reading
  readonly error?: string
}

type Lookup = { readonly initial: string | undefined; readonly save: (key: string | undefined) => void }

export type ViewForm = ReturnType<typeof createViewForm>

/** The form of an open view. Newer readings never change what a person is editing. */
export function createViewForm(
  view: ViewDefinition,
  readings: Pick<ViewReadings, 'get' | 'subscribe'>,
  lookup?: Lookup,
) {
  const { form = {}, formSource } = view
  const lookupField = formSource?.lookup?.field
  const found = lookupField !== undefined && lookup?.initial ? { [lookupField]: lookup.initial } : {}
  const store = valueStore<FormState>({
    values: { ...form, ...found },
    ready: !formSource,
    generation: 0,
    loading: false,
  })

  const saveLookup = ({ values }: Pick<FormState, 'values'>) => {
    const key = lookupField === undefined ? undefined : values[lookupField]
    if (typeof key === 'string' && key) lookup?.save(key)
  }

  const sourceState = () => (formSource ? readings.get()[formSource.sourceId] : undefined)

  const follow = () => {
    const state = store.get()
    const source = sourceState()
    const next = { ...state, latest: source?.value, loading: source?.loading ?? false }
    const canFill = !state.baseline && source?.value && !source.loading && !source.error
    const followed = canFill ? filled(view, next, source.value) : next
    const isSame = (['latest', 'loading', 'baseline', 'error'] as const).every(key => followed[key] === state[key])
    if (isSame) return
    store.set(followed)
    if (followed.baseline !== state.baseline) saveLookup(followed)
  }

  return {
    get: store.get,
    subscribe: store.subscribe,

    mount(): Stop {
      if (!formSource) return () => undefined
      follow()
      return readings.subscribe(follow)
    },

    /** Lets go of the item when another one is being looked up. Gives the source whose reading no longer counts. */
    invalidateLookup(path: string): string | undefined {
      if (!formSource || lookupField === undefined || path !== `/form/${lookupField}`) return undefined
      lookup?.save(undefined)
      const { values, generation } = store.get()
      store.set({ values, generation, ready: false, loading: false })
      return formSource.sourceId
    },

    /** Fills the form anew from the latest reading. */
    reset() {
      const source = sourceState()
      if (!source?.value || source.loading || source.error) {
        throw new Error('Refresh this reading before loading its values.')
      }
      const { value } = source
      const values = formValuesFromReading(view, value)
      const generation = store.get().generation + 1
      store.set({ values, ready: true, generation, loading: false, baseline: value, latest: value })
      saveLookup({ values })
    },

    /** Makes the surface forget what was typed into private fields. */
    clearPrivateDraft() {
      const state = store.get()
      store.set({ ...state, generation: state.generation + 1 })
    },
  }
}

function filled(view: ViewDefinition, state: FormState, reading: Reading): FormState {
  try {
    return { ...state, values: formValuesFromReading(view, reading), baseline: reading, ready: true, error: undefined }
  } catch (error) {
    return { ...state, error: errorText(error, 'Couldn’t fill this form.') }
  }
}
