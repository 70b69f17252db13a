import type { ListEntry } from './list-entry.ts'
import type { ListNavigation } from './list-navigation.ts'

/** The entry of a key that can be chosen. */
export function selectableEntry(list: Pick<ListNavigation, 'find' | 'disabled'>, key: string): ListEntry | undefined {
  const entry = list.find(key)
  return entry && !entry.pinned && !list.disabled(entry) ? entry : undefined
}

/** Highlights what can be chosen, or nothing with null; tells whether the highlight changed. */
export function highlightIfSelectable(
  list: Pick<ListNavigation, 'find' | 'disabled' | 'highlight'>,
  key: string | null,
  current: string | null,
): boolean {
  if (key === current || (key !== null && !selectableEntry(list, key))) return false
  list.highlight(key)
  return true
}

/** The value that a component reports for a key; pinned entries have none. */
export function entryValue(list: Pick<ListNavigation, 'find'>, key: string | null): unknown {
  const entry = list.find(key)
  return entry && !entry.pinned ? entry.value : null
}

/** Sorts values by their place in an order; strangers come last. */
export function sortByOrder<Value>(values: readonly Value[], order: readonly Value[]): readonly Value[] {
  const places = new Map(order.map((value, place) => [value, place]))
  const placeOf = (value: Value) => places.get(value) ?? order.length
  return values.toSorted((a, b) => placeOf(a) - placeOf(b))
}
