import type { createItemOffsets, ItemKey } from './item-offsets.ts'
import type { VirtualItem } from './virtual-list.ts'

type ShownRows = {
  readonly items: readonly VirtualItem[]
  /** The first and the last row around what is in view. */
  readonly range: readonly [first: number, last: number]
  /** The last row in view. */
  readonly last: number
  /** The length of all rows. */
  readonly size: number
}

type Wanted = {
  readonly offsets: ReturnType<typeof createItemOffsets>
  readonly key: (index: number) => ItemKey
  /** What is in view, from the start of the first row. */
  readonly view: { readonly start: number; readonly size: number }
  /** How many rows there are beyond each edge of the view. */
  readonly overscan: number
  /** Rows that are there wherever the view is. */
  readonly kept: readonly number[]
  readonly isFound: (key: ItemKey) => boolean
}

export const NO_ROWS: ShownRows = { items: [], range: [-1, -1], last: -1, size: 0 }

/** Which rows of a list belong on the page, in their order. */
export function rowsToShow({ offsets, key, view, overscan, kept, isFound }: Wanted): ShownRows {
  const length = offsets.count()
  if (length === 0) return NO_ROWS
  const first = offsets.firstBeyond(Math.max(0, view.start))
  let last = first
  while (last < length - 1 && offsets.endOf(last) < view.start + view.size) last++
  const range = [Math.max(0, first - overscan), Math.min(length - 1, last + overscan)] as const
  const indexes = new Set(kept.filter(index => index >= 0 && index < length))
  for (let index = range[0]; index <= range[1]; index++) indexes.add(index)
  const items = [...indexes]
    .sort((a, b) => a - b)
    .map((index): VirtualItem => {
      const item = { index, key: key(index), start: offsets.startOf(index), size: offsets.sizeOf(index) }
      return isFound(item.key) ? { ...item, found: true } : item
    })
  return { items, range, last, size: offsets.total() }
}
