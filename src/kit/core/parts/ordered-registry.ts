import { precedes, sortByDocumentOrder } from './document-order.ts'

type RegistryEntry = { readonly key: string; readonly el: Element }

export type OrderedRegistry<Entry extends RegistryEntry> = {
  /** Replaces an entry with the same key. The result removes this one, unless it was replaced. */
  readonly add: (entry: Entry) => () => void
  /** The entries in the document, in its order; the same list until something changes. */
  readonly list: () => readonly Entry[]
  readonly get: (key: string) => Entry | undefined
  readonly size: () => number
}

/** Keeps entries in the order of their elements, without sorting them again for each that comes or goes. */
export function createOrderedRegistry<Entry extends RegistryEntry>(): OrderedRegistry<Entry> {
  const entries = new Map<string, Entry>()
  let ordered: readonly Entry[] | undefined
  /** What came and went since the order was made. */
  let added: Entry[] = []
  let hasRemoved = false
  const moves = watchMoves(() => {
    ordered = undefined
  })

  const update = (previous: readonly Entry[]) => {
    const isStored = (entry: Entry) => entries.get(entry.key) === entry
    const news = added.filter(isStored)
    const kept = hasRemoved ? previous.filter(isStored) : previous
    const isCheap = news.length * Math.log2(kept.length + 2) <= kept.length
    if (!isCheap || !news.every(({ el }) => el.isConnected)) return undefined
    const next = [...kept]
    for (const entry of news) next.splice(placeOf(entry, next), 0, entry)
    moves.watch(news, next)
    return next
  }
  const rebuild = () => {
    const connected = [...entries.values()].filter(({ el }) => el.isConnected)
    const next = sortByDocumentOrder(connected)
    // Nothing tells when an element that is still outside comes into the document.
    if (connected.length < entries.size) return next
    moves.stop()
    moves.watch(next, next)
    ordered = next
    return next
  }

  return {
    add: entry => {
      if (entries.has(entry.key)) hasRemoved = true
      entries.set(entry.key, entry)
      if (ordered) added.push(entry)
      return () => {
        if (entries.get(entry.key) !== entry) return
        entries.delete(entry.key)
        hasRemoved = true
        if (entries.size > 0) return
        moves.stop()
        ordered = undefined
      }
    },
    list: () => {
      moves.read()
      if (ordered && (added.length > 0 || hasRemoved)) ordered = update(ordered)
      added = []
      hasRemoved = false
      return ordered ?? rebuild()
    },
    get: key => entries.get(key),
    size: () => entries.size,
  }
}

function placeOf(entry: RegistryEntry, entries: readonly RegistryEntry[]): number {
  let low = 0
  let high = entries.length
  while (low < high) {
    const middle = (low + high) >> 1
    const other = entries[middle]
    if (other && precedes(other.el, entry.el)) low = middle + 1
    else high = middle
  }
  return low
}

/** Tells when elements may have changed places: their order is that of the children below their common ancestor. */
function watchMoves(onMove: () => void) {
  const watched = new Set<Node>()
  const observer = typeof MutationObserver === 'undefined' ? undefined : new MutationObserver(onMove)
  return {
    /** Watches the ancestors of the entries, up to the one that holds all. */
    watch: (entries: readonly RegistryEntry[], all: readonly RegistryEntry[]) => {
      const last = all.at(-1)?.el ?? null
      let common = all[0]?.el.parentNode
      while (common && !common.contains(last)) common = common.parentNode
      for (const { el } of entries) {
        let node: Node | null = el
        do {
          node = node.parentNode
          if (!node || watched.has(node)) break
          watched.add(node)
          observer?.observe(node, { childList: true })
        } while (node !== common)
      }
    },
    read: () => {
      if (observer && observer.takeRecords().length > 0) onMove()
    },
    stop: () => {
      watched.clear()
      observer?.disconnect()
    },
  }
}
