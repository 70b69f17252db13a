import { changeDetails } from '#kit/core/state/change.ts'
import { type ChangeCause, changeSource } from '#kit/core/state/change-source.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { instanceHooks } from '#kit/core/declaring/instance-hooks.ts'
import { sameValue } from '#kit/core/state/store.ts'
import { createQueryInput } from '../list-parts/query-input.ts'
import type { SelectionModel } from '../list-parts/selection-model.ts'
import type { ComboboxContext } from './combobox-list.ts'
import { type ComboboxState, filterQueryOf } from './combobox-state.ts'

/** What the list was filtered by, and whether the field was blank. */
type Filtered = { readonly by: string; readonly isBlank: boolean }

/** Keeps the text of the field: what is typed there, or else the label of the one value. */
export function createComboboxText(context: ComboboxContext, getSelection: () => SelectionModel) {
  const { store } = context
  /** How the list is filtered while its state has a `composingFrom`. */
  let held: Filtered = { by: '', isBlank: true }
  /** How it was filtered before a choice changed the text. */
  let noted: Filtered | undefined
  let isHolding = false
  let isChoosing = false
  /** What is being typed began as the label of the value, not as a search of its own. */
  let isEdited = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let shown = store.get().query
  const input = createQueryInput(context, () => held.by)

  const isBlank = () => (store.get().composingFrom === null ? !store.get().query.trim() : held.isBlank)
  const filtered = (): Filtered => ({ by: filterQueryOf(store.get()), isBlank: isBlank() })
  const releaseFilter = () => {
    noted = undefined
    if (isHolding) store.set({ composingFrom: null })
    isHolding = false
  }
  const isControlled = () => context.options().query !== undefined
  const labelOfValue = () => getSelection().labels()[0] ?? ''
  const setText = (text: string, { reason = 'imperative', event }: ChangeCause = {}) => {
    store.set({ dirty: false })
    return input.setQuery(text, reason, event)
  }

  /** Lets the text that a change brings filter the list, unless the page refuses it. */
  const search = (text: string, change: () => boolean): boolean => {
    const { dirty } = store.get()
    let hasChanged = false
    store.set({ dirty: true })
    try {
      hasChanged = change()
    } finally {
      if (!hasChanged && store.get().query !== text) store.set({ dirty })
    }
    return hasChanged
  }

  /** The value's label wasn't known when the field came to show it. */
  const showsKey = ({ value, query }: ComboboxState) => !!query && getSelection().keysOf(value)[0] === query
  const showLearnedLabel = () => {
    const state = store.get()
    if (!state.multiple && !state.dirty && !isControlled() && showsKey(state)) store.set({ query: labelOfValue() })
  }
  const followValue = () => {
    const { multiple, dirty, query } = store.get()
    const label = labelOfValue()
    if (multiple || dirty || query === label) return
    if (getSelection().isFilling() && !isControlled()) store.set({ query: label })
    else setText(label)
  }
  const reportDerivedText = (previous: string) => {
    const { query } = store.get()
    const reason = 'imperative'
    const details = changeDetails({ reason }, changeSource(reason))
    context.options().onQueryChange?.(query, details)
    instanceHooks.change?.(context.id, 'query', query, details, previous)
  }

  deriveFromOptions(context, ['query'], (derived, state, { query }) => {
    const next = { ...state, ...derived }
    if (query !== undefined || next.dirty) return undefined
    // The label of the one value is no search among several.
    if (next.multiple) return state.multiple ? undefined : { query: '' }
    const isOutdated = !sameValue(next.value, state.value) || (next.items !== state.items && showsKey(next))
    return isOutdated ? { query: store.view(next, labelOfValue) } : undefined
  })
  store.subscribe((_live, isQuiet, changed) => {
    const { query } = store.get()
    const previous = shown
    shown = query
    if (changed.includes('labels')) showLearnedLabel()
    if (!changed.includes('value') || isChoosing) return
    clearTimeout(timer)
    if (isQuiet && previous !== query && !isControlled()) reportDerivedText(previous)
    followValue()
  })
  context.onDestroy(() => clearTimeout(timer))

  return {
    isBlank,
    isEdited: () => isEdited,
    labelOfValue,
    showLearnedLabel,
    setText,
    /** Takes text that the person typed; gives whether it stands. */
    typed: (text: string, event: Event): boolean => {
      releaseFilter()
      const { composingFrom, dirty, query } = store.get()
      if (!dirty) isEdited = query !== '' && query === labelOfValue()
      if (composingFrom === null) held = filtered()
      return search(text, () => input.typed(text, event))
    },
    compositionEnd: input.compositionEnd,
    setQuery: (text: string, { reason = 'imperative', event }: ChangeCause = {}): boolean =>
      search(text, () => input.setQuery(text, reason, event)),
    /** Lets a choice change the value, and then the text, without the text following by itself. */
    choosing: (change: () => boolean): boolean => {
      isChoosing = true
      try {
        return change()
      } finally {
        isChoosing = false
        // A page that controls the value may leave it as it was.
        clearTimeout(timer)
        if (context.options().value !== undefined) timer = setTimeout(followValue)
      }
    },
    noteFilter: () => {
      noted = filtered()
    },
    /** The list stays as it is, or was when that was noted, while it disappears and the text changes. */
    holdFilter: () => {
      held = noted ?? filtered()
      isHolding = true
      store.set({ composingFrom: held.by })
    },
    releaseFilter,
  }
}
export type ComboboxText = ReturnType<typeof createComboboxText>
