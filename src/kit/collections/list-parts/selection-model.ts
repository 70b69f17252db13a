import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { sameValue, type Store } from '#kit/core/state/store.ts'
import { asList, emptyValue, type ListValueOptions, type ListValueState } from './list-value.ts'
import { createValueRestore, type ValueRestore } from './value-restore.ts'

type Setup = {
  readonly store: Store<ListValueState>
  readonly options: () => ListValueOptions
  readonly listbox: Pick<ListNavigation, 'labelOf' | 'valueOf' | 'element' | 'remember' | 'labelsVersion'>
  readonly toKey: (value: unknown) => string
  readonly onDestroy: (callback: () => void) => void
}
type Selection = {
  readonly value: unknown
  readonly itemToValue: unknown
  /** Keys that a form saved, of values that aren't known yet. */
  readonly saved: ReadonlyMap<number, string> | undefined
  readonly values: readonly unknown[]
  readonly keys: readonly string[]
  readonly keySet: ReadonlySet<string>
}
export type LabelledValue = { readonly value: unknown; readonly label: string }
export type FindLabels = (keys: ReadonlySet<string>) => readonly LabelledValue[]

export type SelectionModel = Pick<ValueRestore, 'restore' | 'stopRestoring' | 'isFilling'> & {
  readonly values: () => readonly unknown[]
  readonly keys: () => readonly string[]
  readonly keysOf: (value: unknown) => readonly string[]
  readonly isSelected: (key: string, itemValue?: unknown) => boolean
  readonly labelOf: (value: unknown) => string
  /** The same list until a label changes. */
  readonly labels: () => readonly string[]
  /** Lets what shows labels render, once for all that became known in a turn. */
  readonly queueLabels: () => void
  /** Asks for labels of selected values whose items aren't rendered; tells whether one was new. */
  readonly learn: (find: FindLabels) => boolean
  /** Whether only rendered items can tell the labels of the selected values; `withKeys` asks for them in any case. */
  readonly needsItems: (withKeys?: boolean) => boolean
  /** The values with the item's added, or taken out. */
  readonly toggled: (key: string, itemValue: unknown) => readonly unknown[]
  readonly without: (key: string) => readonly unknown[]
  readonly empty: () => unknown
}

/** Turns the value of a list component into the keys and labels of its items, and back. */
export function createSelectionModel({ store, options, listbox, toKey, onDestroy }: Setup): SelectionModel {
  const { restore, stopRestoring, isFilling, savedKeys } = createValueRestore(store, listbox.valueOf)
  let cached: Selection | undefined
  let shownLabels: readonly string[] = []
  /** A search may take the item of a value out of the data. */
  const lastLabels = new Map<string, string>()
  let hasLearned = false
  onDestroy(stopRestoring)

  const select = (value: unknown): Selection => {
    const { itemToValue } = options()
    const saved = savedKeys(value)
    const isCurrent = cached?.itemToValue === itemToValue && cached?.saved === saved
    if (cached && isCurrent && sameValue(cached.value, value)) return cached
    const values = asList(value)
    const keys = values.map((each, index) => saved?.get(index) ?? toKey(each))
    cached = { value, itemToValue, saved, values, keys, keySet: new Set(keys) }
    return cached
  }
  const selection = () => select(store.get().value)

  const isSelected = (key: string, itemValue?: unknown) => {
    const { isItemEqualToValue } = options()
    const { values, keySet } = selection()
    return isItemEqualToValue && itemValue !== undefined
      ? values.some(value => isItemEqualToValue(itemValue, value))
      : keySet.has(key)
  }
  const labelOf = (value: unknown) => {
    const { itemToLabel } = options()
    if (itemToLabel) return itemToLabel(value)
    const key = toKey(value)
    const label = listbox.labelOf(key) ?? lastLabels.get(key)
    if (label !== undefined) lastLabels.set(key, label)
    return label ?? (typeof value === 'string' ? value : key)
  }
  const writeLabels = () => store.set({ labels: listbox.labelsVersion() })
  const queueLabels = () => queueFlush(writeLabels)

  return {
    restore,
    stopRestoring,
    isFilling,
    values: () => selection().values,
    keys: () => selection().keys,
    keysOf: value => select(value).keys,
    isSelected,
    labelOf,
    labels: () => {
      const labels = selection().values.map(labelOf)
      if (!sameValue(labels, shownLabels)) shownLabels = labels
      return shownLabels
    },
    queueLabels,
    learn: find => {
      if (options().itemToLabel) return false
      const keys = selection().keys.filter(key => !listbox.element(key))
      if (keys.length === 0) return false
      const version = listbox.labelsVersion()
      for (const { value, label } of find(new Set(keys))) listbox.remember(toKey(value), label, value)
      const isNew = listbox.labelsVersion() !== version
      // The first render reads the labels anyway.
      if (isNew && hasLearned) queueLabels()
      hasLearned = true
      return isNew
    },
    needsItems: (withKeys = false) => selection().keys.some(key => withKeys || listbox.labelOf(key) === undefined),
    toggled: (key, itemValue) => {
      const { values, keys } = selection()
      if (!isSelected(key, itemValue)) return [...values, itemValue]
      const { isItemEqualToValue } = options()
      return values.filter((value, index) => keys[index] !== key && !isItemEqualToValue?.(itemValue, value))
    },
    without: key => {
      const { values, keys } = selection()
      return values.filter((_, index) => keys[index] !== key)
    },
    empty: () => emptyValue(store.get().multiple),
  }
}
