import { createListeners } from '#src/lib/listeners.ts'
import type { OutboxItem } from './outbox-item.ts'

/** Without a send key it means every item of that key. */
type Identity = Pick<OutboxItem, 'key'> & Partial<Pick<OutboxItem, 'sendKey'>>
export type Failure = Pick<OutboxItem, 'problem' | 'lost'>

/** The items that this window knows, in order, and which are over wherever they still turn up. */
export function itemList() {
  let items: readonly OutboxItem[] = []
  let version = 0
  const changes = createListeners()
  /** When an item was sent, cleared or discarded. A discarded one stands here with its key alone. */
  const over = new Map<string, number>()

  const change = (next: readonly OutboxItem[]) => {
    items = next
    version++
  }
  const show = (next: readonly OutboxItem[]) => {
    change(next)
    changes.tell()
  }
  const find = (item: Identity) => items.find(listed => isSame(listed, item))
  const replace = (item: Identity, changes: Partial<OutboxItem>) =>
    show(items.map(listed => (isSame(listed, item) ? { ...listed, ...changes } : listed)))

  const endedAt = (item: Identity) => Math.max(over.get(idOf(item)) ?? 0, over.get(item.key) ?? 0)
  const revive = (item: Identity) => {
    over.delete(idOf(item))
    over.delete(item.key)
  }

  return {
    items: () => items,
    version: () => version,
    subscribe: changes.add,
    find,
    isOver: (item: Identity) => endedAt(item) > 0,

    /** Lists the item at the end, also when it was listed before. */
    add(item: OutboxItem) {
      revive(item)
      show([...items.filter(listed => !isSame(listed, item)), item])
    },

    /** Lists what was found in the storage; what this window knows already is newer. */
    addFound(found: readonly OutboxItem[]) {
      const missing = found.filter(item => !find(item) && endedAt(item) === 0)
      if (missing.length > 0) show([...items, ...missing])
    },

    /** Takes over what another window added or tried again at that time. */
    addHeard(item: OutboxItem, at: number) {
      if (endedAt(item) >= at) return
      revive(item)
      const { state, problem, lost } = item
      const listed = find(item)
      if (!listed) show([...items, item])
      else if (listed.state !== state || listed.problem !== problem || listed.lost !== lost)
        replace(item, { at: item.at, state, problem, lost })
    },

    /** A sent item stays listed when the backend answered something. */
    sent(item: Identity, posted: unknown, at: number) {
      over.set(idOf(item), at)
      if (!find(item)) return
      if (posted === undefined || posted === null) show(items.filter(listed => !isSame(listed, item)))
      else replace(item, { posted })
    },

    /** Gives the failed item, unless it had failed or ended before. */
    failed(item: Identity, { problem, lost }: Failure): OutboxItem | undefined {
      if (endedAt(item) > 0 || find(item)?.state !== 'sending') return undefined
      replace(item, { state: 'failed', problem, lost })
      return find(item)
    },

    discard(key: string, at: number) {
      over.set(key, at)
      if (items.some(item => item.key === key)) show(items.filter(item => item.key !== key))
    },

    /** Without a word to the listeners: the caller is drawing. */
    remove: (keys: ReadonlySet<string>) => change(items.filter(({ key }) => !keys.has(key))),

    /** Ends all items that are no newer than `until`. */
    clear(until: number, at: number) {
      const older = items.filter(item => item.at <= until)
      for (const item of older) over.set(idOf(item), at)
      if (older.length > 0) show(items.filter(item => item.at > until))
    },
  }
}

const idOf = ({ key, sendKey }: Identity) => (sendKey === undefined ? key : `${key}\n${sendKey}`)
const isSame = (listed: OutboxItem, { key, sendKey = listed.sendKey }: Identity) =>
  listed.key === key && listed.sendKey === sendKey
