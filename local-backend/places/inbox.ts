import { inbox } from '#modules/inbox/contract.ts'
import type { Item } from '#modules/inbox/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

/** What happened to a key, by which late news is told. It may have been settled before there was an item. */
type Entry = {
  readonly key: string
  /** When the newest thing happened that was taken in. */
  readonly at: string
  readonly item?: Item
  /** Its project is gone, so nothing brings the item back. */
  readonly removed?: true
}

export const inboxEntries = (store: Store, userId: string) => store.table<Entry>(`inbox ${userId}`)

/** What needs a person, and what did. */
export const itemsOf = (store: Store, userId: string): Item[] =>
  [...inboxEntries(store, userId).values()].flatMap(({ item }) => item ?? [])

/** Puts something on a person's list, unless newer news of it came before. */
export function openItem({ store, publish }: Change, opening: Omit<Item, 'state' | 'clearedAt'>): Item {
  const { userId, key, at } = opening
  const entry = inboxEntries(store, userId).get(key)
  const isLate = entry && (entry.removed || !isBefore(entry.at, at))
  if (isLate && entry.item) return entry.item

  const item: Item = isLate ? { ...opening, state: 'cleared', clearedAt: entry.at } : { ...opening, state: 'open' }
  if (entry?.removed) return item
  inboxEntries(store, userId).put(key, { key, at: isLate ? entry.at : at, item })
  if (!isLate) publish(inbox, 'opened', item)
  return item
}

type Settling = { readonly userId: string; readonly key: string; readonly at: string }

/** The thing was done. Answers whether that cleared an item. */
export function settleItem(change: Change, { userId, key, at }: Settling): boolean {
  const table = inboxEntries(change.store, userId)
  const entry = table.get(key)
  if (entry && (entry.removed || isBefore(at, entry.at))) return false
  table.put(key, { ...entry, key, at })
  if (entry?.item?.state !== 'open') return false
  clearItem(change, entry.item, at)
  return true
}

export function clearItem(change: Change, open: Item, clearedAt: string): Item {
  const item = closeItem(change, open, clearedAt)
  change.publish(inbox, 'cleared', item)
  return item
}

/** The thing is called otherwise now. */
export function retitleItem({ store, publish }: Change, userId: string, key: string, title: string) {
  const entry = inboxEntries(store, userId).get(key)
  if (!entry?.item || entry.item.title === title) return
  const item = { ...entry.item, title }
  inboxEntries(store, userId).put(key, { ...entry, item })
  if (item.state === 'open') publish(inbox, 'opened', item)
}

/** What cleared an item was taken back. */
export function reopenItem({ store, now, publish }: Change, userId: string, key: string) {
  const known = inboxEntries(store, userId).get(key)?.item
  if (known?.state !== 'cleared') return
  const item: Item = { ...known, state: 'open', clearedAt: undefined }
  inboxEntries(store, userId).put(key, { key, at: now, item })
  publish(inbox, 'opened', item)
}

/** Clears everything that is open, and tells the person's windows once. */
export function clearItems(change: Change, userId: string): number {
  const { store, now, publish } = change
  const open = itemsOf(store, userId).filter(({ state }) => state === 'open')
  for (const item of open) closeItem(change, item, now)
  if (open.length > 0) publish(inbox, 'clearedAll', { userId, cleared: open.length, at: now })
  return open.length
}

function closeItem({ store }: Change, open: Item, clearedAt: string): Item {
  const item: Item = { ...open, state: 'cleared', clearedAt }
  const table = inboxEntries(store, open.userId)
  table.put(open.key, { key: open.key, at: open.at, ...table.get(open.key), item })
  return item
}

/** Forgets what a person had to do in a project, but not that it happened. */
export function removeItems({ store, publish }: Change, userId: string, projectId: string): number {
  const table = inboxEntries(store, userId)
  const gone = itemsOf(store, userId).filter(({ placeId }) => isPlaceOf(projectId, placeId))
  for (const { key, at } of gone) table.put(key, { key, at, removed: true })
  if (gone.length > 0) publish(inbox, 'removed', { userId, projectId })
  return gone.length
}

/** A project's own place, its channel's, and the places of its threads. */
const isPlaceOf = (projectId: string, placeId: string) =>
  placeId === projectId || placeId === `channel:${projectId}` || placeId.startsWith(`${projectId}/`)

/** Times may be written with or without fractions of a second. */
const isBefore = (one: string, other: string) => Date.parse(one) < Date.parse(other)
