import { typeaheadFold } from '#kit/behaviours/fold-text.ts'
import { selectableEntry } from '#kit/behaviours/list-choices.ts'
import type { ChangeCause, ChangeReason } from '#kit/core/state/change-source.ts'
import type { HideRequest } from '#kit/overlays/popup/open-requests.ts'
import { announceRemoved } from '../list-parts/announce-results.ts'
import { isLocked } from '../list-parts/field-state.ts'
import type { ComboboxContext, ComboboxList } from './combobox-list.ts'
import type { ComboboxText } from './combobox-text.ts'

type Setup = {
  readonly list: ComboboxList
  readonly text: ComboboxText
  readonly hide: (request: HideRequest) => boolean
}

/** Turns presses, keys and typed text into the value of a combobox. */
export function createComboboxChoice(context: ComboboxContext, { list, text, hide }: Setup) {
  const { store } = context
  const { listbox, control, isFull } = list
  const { selection } = control
  /** The value that went away when the person emptied the field. */
  let emptied: { readonly value: unknown } | undefined

  const setValue = (value: unknown, request: ChangeCause) => text.choosing(() => control.setValue(value, request))
  /** Makes room for the next search. */
  const emptyText = (request: ChangeCause) => {
    if (context.options().keepQuery) store.set({ dirty: false })
    else text.setText('', request)
  }

  const selectOne = (value: unknown, change: ChangeCause, request = change) => {
    const isTaken = setValue(value, change)
    text.setText(isTaken ? selection.labelOf(value) : text.labelOfValue(), request)
  }

  const choose = (key: string, event?: Event) => {
    const entry = selectableEntry(listbox, key)
    const request = { reason: 'item-press', event } as const
    if (!entry || isLocked(store.get())) return
    listbox.remember(key, entry.label, entry.value, entry.keywords)
    if (store.get().multiple) {
      if (setValue(selection.toggled(key, entry.value), request)) emptyText(request)
      return
    }
    text.noteFilter()
    selectOne(entry.value, request)
    if (!hide(request)) text.releaseFilter()
  }

  const commitCustom = (request: ChangeCause) => {
    const { multiple, query } = store.get()
    const value = query.trim()
    const change = { ...request, reason: 'input-change' } as const
    // A text that is the value's label again is no new choice.
    if (!multiple && value === text.labelOfValue()) return void text.setText(value, request)
    if (listbox.labelOf(value) === undefined) listbox.remember(value, value, value)
    if (!multiple) return selectOne(value, change, request)
    if (!selection.isSelected(value) && !isFull()) setValue([...selection.values(), value], change)
    emptyText(request)
  }

  return {
    choose,
    /** Enter, with nothing highlighted: the item that is called like the text, else the text itself. */
    commitText: (event: Event) => {
      const { multiple, query } = store.get()
      const wanted = typeaheadFold(query.trim())
      if (!wanted) return
      const named = listbox.entries().find(({ label, pinned }) => !pinned && typeaheadFold(label) === wanted)
      if (named) return choose(named.key, event)
      if (!context.options().allowCustomValue) return
      text.noteFilter()
      commitCustom({ reason: 'item-press', event })
      if (multiple || !hide({ reason: 'item-press', event })) text.releaseFilter()
    },
    /** The person emptied the field, and with it the value that it showed. */
    emptied: (event: Event) => {
      const { multiple, value } = store.get()
      if (multiple || selection.keys().length === 0 || !text.isEdited()) return
      if (control.setValue(selection.empty(), { reason: 'input-change', event })) emptied = { value }
    },
    /** What the text comes to when the popup closes. */
    commitOnClose: (reason: ChangeReason) => {
      const { multiple, dirty, query } = store.get()
      const lost = emptied
      emptied = undefined
      if (multiple) return emptyText({ reason })
      if (!dirty) return
      if (context.options().allowCustomValue && query.trim()) return commitCustom({ reason })
      if (lost && reason === 'escape-key' && selection.keys().length === 0) setValue(lost.value, { reason })
      text.setText(text.labelOfValue(), { reason })
    },
    remove: (value: unknown, event?: Event) => {
      const label = selection.labelOf(value)
      const others = selection.without(control.keyOf(value))
      if (isLocked(store.get()) || !setValue(others, { reason: 'remove-press', event })) return
      announceRemoved(label, context.options().announcement)
    },
    /** Empties value and text; gives whether anything changed. */
    clear: ({ reason = 'imperative', event }: ChangeCause = {}): boolean => {
      const hasValue = selection.keys().length > 0
      if (isLocked(store.get()) || (hasValue && !setValue(selection.empty(), { reason, event }))) return false
      const isEmptied = text.setText('', { reason: reason === 'clear-press' ? reason : 'imperative', event })
      return hasValue || isEmptied
    },
    reset: () => {
      const { value, defaultValue } = context.options()
      const { initial, multiple } = store.get()
      const reason = 'reset'
      if (value !== undefined && defaultValue === undefined) return
      setValue(initial, { reason })
      text.setText(multiple ? '' : text.labelOfValue(), { reason })
    },
  }
}
export type ComboboxChoice = ReturnType<typeof createComboboxChoice>
