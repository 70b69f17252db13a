import type { ItemKey } from './item-offsets.ts'
import type { VirtualItem } from './virtual-list.ts'

type Places = ReadonlyMap<ItemKey, number>

/** Where rows are now. All are looked for only when one has moved. */
export function placesOf(rows: readonly VirtualItem[], count: number, key: (index: number) => ItemKey): Places {
  if (rows.every(row => row.index < count && key(row.index) === row.key)) {
    return new Map(rows.map(row => [row.key, row.index]))
  }
  const sought = new Set(rows.map(row => row.key))
  const places = new Map<ItemKey, number>()
  for (let index = 0; index < count && places.size < sought.size; index++) {
    if (sought.has(key(index))) places.set(key(index), index)
  }
  return places
}

/**
 * The row in view that keeps its place when others come and go, and the one `below` those that came in. Somebody reads
 * on the side from which they scroll. A row that asks for others, or whose neighbour is gone, doesn't tell where.
 */
export function rowThatStays(inView: readonly VirtualItem[], places: Places, isUpwards: boolean) {
  const left = inView.filter(row => places.has(row.key))
  const isNext = (row?: VirtualItem, other?: VirtualItem) =>
    !row || !other || (places.get(row.key) ?? NaN) + 1 === places.get(other.key)
  const kept = isUpwards
    ? inView.findLast((row, at) => places.has(row.key) && isNext(inView[at - 1], row))
    : inView.find((row, at) => places.has(row.key) && isNext(row, inView[at + 1]))
  const below = left.find((row, at) => !isNext(left[at - 1], row)) ?? left[0]
  return { kept: kept ?? left[0], below }
}
