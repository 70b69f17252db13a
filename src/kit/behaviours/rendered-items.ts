import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { createOrderedRegistry } from '#kit/core/parts/ordered-registry.ts'
import { type ItemMeta, RenderedItem } from './list-entry.ts'
import { createRememberedLabels, type RememberedLabels } from './remembered-labels.ts'

export type RenderedItems = {
  readonly register: (key: string, el: HTMLElement, meta: () => ItemMeta) => () => void
  /** The items in the document, in its order. */
  readonly list: () => readonly RenderedItem[]
  readonly get: (key: string) => RenderedItem | undefined
  readonly pinned: ReadonlySet<string>
  /** Those that show their position in the list. */
  readonly positioned: ReadonlySet<string>
  /** Also of items that are gone. */
  readonly labels: RememberedLabels
  /** Rises with every item that comes or goes. */
  readonly version: () => number
}

type Listener = {
  /** An item came or went just now. */
  onRegister(key: string): void
  /** The items that came, and the keys that went, in one turn. */
  onSettled(added: ReadonlySet<RenderedItem>, removed: readonly string[]): void
  /** Elements changed places, which takes the focus away from them. */
  onMove(): void
}

/** Knows the items of a list that are rendered as parts, and learns their labels. */
export function createRenderedItems(listener: Listener): RenderedItems {
  const registry = createOrderedRegistry<RenderedItem>()
  const labels = createRememberedLabels()
  const pinned = new Set<string>()
  const positioned = new Set<string>()
  const moves = watchChildren(() => listener.onMove())
  let added: RenderedItem[] = []
  let removed: string[] = []
  let version = 0

  const settle = () => {
    const news = new Set(added.filter(item => registry.get(item.key) === item))
    const gone = removed.filter(key => !registry.get(key))
    added = []
    removed = []
    for (const item of news) {
      if (!item.pinned) labels.remember(item.key, item.label, item.value, item.keywords)
      if (item.el.parentNode) moves.watch(item.el.parentNode)
    }
    listener.onSettled(news, gone)
  }

  return {
    register: (key, el, meta) => {
      const item = new RenderedItem(key, el, meta)
      const remove = registry.add(item)
      version++
      if (item.pinned) pinned.add(key)
      if (meta().index !== undefined) positioned.add(key)
      added.push(item)
      queueFlush(settle)
      listener.onRegister(key)
      return () => {
        if (registry.get(key) !== item) return
        remove()
        version++
        pinned.delete(key)
        positioned.delete(key)
        removed.push(key)
        queueFlush(settle)
        if (registry.size() === 0) moves.stop()
        listener.onRegister(key)
      }
    },
    list: registry.list,
    get: registry.get,
    pinned,
    positioned,
    labels,
    version: () => version,
  }
}

function watchChildren(onMove: () => void) {
  const parents = new Set<Node>()
  const observer = typeof MutationObserver === 'undefined' ? undefined : new MutationObserver(onMove)
  return {
    watch: (parent: Node) => {
      if (parents.has(parent)) return
      parents.add(parent)
      observer?.observe(parent, { childList: true })
    },
    stop: () => {
      parents.clear()
      observer?.disconnect()
    },
  }
}
