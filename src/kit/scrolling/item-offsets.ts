export type ItemKey = string | number
type ItemSource = {
  readonly count: () => number
  readonly key: (index: number) => ItemKey
  /** The size that counts until the item is measured. */
  readonly estimate: (index: number) => number
}

/** Where each item of a list starts. Measured sizes stay with their items when others come in before them. */
export function createItemOffsets({ count, key, estimate }: ItemSource) {
  const measured = new Map<ItemKey, number>()
  let starts: number[] = []
  let total = 0
  let isOutdated = true

  const sizeOf = (index: number) => measured.get(key(index)) ?? estimate(index)
  /** Gives whether the items were counted anew. */
  const update = (): boolean => {
    const length = count()
    if (!isOutdated && starts.length === length) return false
    isOutdated = false
    total = 0
    starts = []
    for (let index = 0; index < length; index++) {
      starts.push(total)
      total += sizeOf(index)
    }
    return true
  }
  const startOf = (index: number) => starts[index] ?? total

  return {
    update,
    /** After the items have changed. */
    invalidate: () => {
      isOutdated = true
    },
    forget: () => {
      measured.clear()
      isOutdated = true
    },
    total: () => total,
    count: () => starts.length,
    startOf,
    endOf: (index: number) => startOf(index + 1),
    sizeOf,
    isMeasured: (index: number) => measured.has(key(index)),
    /** Takes a measured size; gives by how much the item has grown, or nothing when it was known. */
    measure: (index: number, size: number): number | undefined => {
      const itemKey = key(index)
      if (size === 0 || measured.get(itemKey) === size) return undefined
      update()
      const grown = size - sizeOf(index)
      measured.set(itemKey, size)
      if (grown === 0) return 0
      for (let later = index + 1; later < starts.length; later++) starts[later] = startOf(later) + grown
      total += grown
      return grown
    },
    /** The first item that ends beyond the position; the last one when none does. */
    firstBeyond: (position: number): number => {
      let low = 0
      let high = starts.length - 1
      while (low < high) {
        const middle = (low + high) >> 1
        if (startOf(middle + 1) > position) high = middle
        else low = middle + 1
      }
      return low
    },
  }
}
