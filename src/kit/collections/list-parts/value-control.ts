import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { createChange } from '#kit/core/state/change.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { dispatchInputEvents } from '#kit/core/input/form-events.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { type FieldState, isLocked } from './field-state.ts'
import { followMultiple, type listValueOptions, type ListValueState } from './list-value.ts'
import { createSelectionModel } from './selection-model.ts'

type Context = ComponentContext<typeof listValueOptions, ListValueState & FieldState>

const NO_KEYS: readonly string[] = []

/** Changes the value of a list component for whoever asks: the page, its parts and the form around it. */
export function createValueControl(
  context: Context,
  listbox: Pick<ListNavigation, 'entries' | 'labelOf' | 'valueOf' | 'element' | 'remember' | 'labelsVersion'>,
) {
  const { store } = context
  const change = createChange(context)
  const keyOf = (value: unknown) => keyOfValue(value, context.options().itemToValue)
  const selection = createSelectionModel({
    store,
    options: () => context.options(),
    listbox,
    toKey: keyOf,
    onDestroy: callback => context.onDestroy(callback),
  })
  followMultiple(context)

  const setValue = (value: unknown, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (reason !== 'reset' && isLocked(store.get())) return false
    if (reason !== 'restore') selection.stopRestoring()
    if (!change('value', value, { reason, event })) return false
    const field = context.element('form-input')
    if (field && reason !== 'reset' && reason !== 'restore') dispatchInputEvents(field)
    return true
  }

  return {
    selection,
    keyOf,
    setValue,
    clear: (request?: ChangeCause) => setValue(selection.empty(), request),
    /** What the hidden native field holds. */
    fieldText: () => selection.keys().join(),
    /** The keys that the form gets one by one. */
    fieldKeys: () => (store.get().multiple ? selection.keys() : NO_KEYS),
    reset: () => {
      const { value, defaultValue } = context.options()
      if (value === undefined || defaultValue !== undefined) setValue(store.get().initial, { reason: 'reset' })
    },
    restore: (text: string) => selection.restore(text, value => setValue(value, { reason: 'restore' })),
    /** Takes what the browser filled in. */
    autofill: (text: string) => {
      if (store.get().multiple) return
      const wanted = text.toLowerCase()
      const isWanted = (name: string) => name.toLowerCase() === wanted
      const entry = listbox.entries().find(({ key, label }) => isWanted(key) || isWanted(label))
      if (entry) setValue(entry.value, { reason: 'item-press' })
    },
  }
}
export type ValueControl = ReturnType<typeof createValueControl>
