import { selectableEntry } from '#kit/behaviours/list-choices.ts'
import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { eventInputType } from '#kit/core/input/modality.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { sameValue, type Store } from '#kit/core/state/store.ts'
import { createMultiSelection } from '#kit/editing/multi-selection.ts'
import type { ValueControl } from '../list-parts/value-control.ts'
import type { ListboxState } from './listbox.ts'

type Modifiers = Pick<KeyboardEvent | MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>

/** Selects items as keys and presses ask for it. */
export function createListboxChoice(
  store: Store<ListboxState>,
  listbox: ListNavigation,
  { selection, setValue }: Pick<ValueControl, 'selection' | 'setValue'>,
) {
  /** The keys that the range selection asked for last. */
  let own: readonly string[] = []
  const valuesOf = (keys: readonly string[]) => {
    const selected = new Map(selection.keys().map((key, index) => [key, selection.values()[index]]))
    return keys.map(key => (selected.has(key) ? selected.get(key) : listbox.valueOf(key)))
  }
  const several = createMultiSelection<ChangeCause>({
    keys: selection.keys,
    set: (keys, request) => {
      own = keys
      return setValue(valuesOf(keys), request)
    },
    order: () => listbox.entries().map(({ key }) => key),
    selectable: key => selectableEntry(listbox, key) !== undefined,
  })
  const isManual = () => store.get().activation === 'manual'
  const addsTo = ({ ctrlKey, metaKey }: Modifiers) => isManual() || ctrlKey || metaKey

  const chooseOne = (key: string, request: ChangeCause) => {
    const entry = selectableEntry(listbox, key)
    if (!entry) return
    if (!selection.isSelected(key, entry.value)) setValue(entry.value, request)
    else if (store.get().deselectable && request.reason === 'item-press') setValue(null, request)
  }

  return {
    /** The highlight came to an item by its own keys. */
    follow: (key: string, event: KeyboardEvent) => {
      const request = { reason: 'list-navigation', event } as const
      if (isManual() || event.ctrlKey || event.metaKey) return
      if (store.get().multiple) several.replace(key, request)
      else chooseOne(key, request)
    },
    extend: (key: string, from: string | undefined, event: KeyboardEvent) =>
      several.extend(key, { from, additive: addsTo(event) }, { reason: 'list-navigation', event }),
    toggleAll: (event: Event) => several.toggleAll({ reason: 'list-navigation', event }),
    /** A key or a press on the item. */
    choose: (key: string, event: Event | undefined, modifiers?: Modifiers) => {
      const request = { reason: 'item-press', event } as const
      if (!store.get().multiple) chooseOne(key, request)
      else if (modifiers?.shiftKey) several.extend(key, { additive: addsTo(modifiers) }, request)
      else if (!modifiers || addsTo(modifiers)) several.toggle(key, request)
      else several.replace(key, request)
    },
    selectAll: (request: ChangeCause = {}): boolean => {
      const missing = listbox
        .entries()
        .filter(entry => !listbox.disabled(entry) && !selection.isSelected(entry.key, entry.value))
      if (!store.get().multiple || missing.length === 0) return false
      return setValue([...selection.values(), ...missing.map(({ value }) => value)], request)
    },
    /** Ranges start anew after a change from elsewhere. */
    valueChanged: () => {
      const keys = selection.keys()
      if (keys.length === 0 || !sameValue(keys, own)) several.resetAnchor()
    },
  }
}
export type ListboxChoice = ReturnType<typeof createListboxChoice>

/** The keys that a press is made with; nothing for one that can't hold any, such as a finger's. */
export function pressModifiers(event: Event | undefined): Modifiers | undefined {
  const type = event ? eventInputType(event) : 'touch'
  return event instanceof MouseEvent && type !== 'touch' && type !== 'virtual' ? event : undefined
}
