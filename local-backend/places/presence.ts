import { presence } from '#modules/presence/contract.ts'
import type { Anchor, Cursor, Typing } from '#modules/presence/data.ts'
import { accounts } from '../people/accounts.ts'
import type { Change, MakeChange } from '../server/change.ts'
import type { Store, Table } from '../server/store.ts'
import { directChats, serversOf } from './places.ts'

/** One open window of a person in a scope. */
export type Lease = {
  readonly scopeId: string
  readonly userId: string
  readonly idle: boolean
  readonly expiresAt: string
}

/** By `<scope> <person> <session>`. */
export const leases = (store: Store) => store.table<Lease>('leases')
/** When each person was there last. */
export const lastSeen = (store: Store) => store.table<string>('lastSeen')

export function noteSeen({ store, now }: Pick<Change, 'store' | 'now'>, userId: string) {
  if ((lastSeen(store).get(userId) ?? '') < now) lastSeen(store).put(userId, now)
}

/** By `<scope> <person>`, `<scope> <connection>` and `<scope> <bot key>`. */
export const typings = (store: Store) => store.table<Typing>('typings')
export const cursors = (store: Store) => store.table<Cursor>('cursors')
export const anchors = (store: Store) => store.table<Anchor>('anchors')

export const liveIn = <Row extends { readonly scopeId: string; readonly expiresAt: string }>(
  table: Table<Row>,
  scopeId: string,
  now: string,
): Row[] => [...table.values()].filter(row => row.scopeId === scopeId && row.expiresAt > now)

/** A little longer than a window waits for news before it asks again. */
const STAY_MS = 30_000

const stays = new WeakMap<Store, Map<string, number>>()
/** Until when each person is there by an open window, whatever that shows. */
export function staysIn(store: Store): Map<string, number> {
  const known = stays.get(store) ?? new Map<string, number>()
  stays.set(store, known)
  return known
}

export function stay(store: Store, change: MakeChange, userId: string) {
  const isNew = !staysIn(store).has(userId)
  staysIn(store).set(userId, Date.now() + STAY_MS)
  if (isNew) change(context => tellStatus(context, userId))
}

/** A person is there through any of their windows, and idle when all of them are. */
export function statusOf({ store, now }: Pick<Change, 'store' | 'now'>, scopeId: string, userId: string) {
  const own = liveIn(leases(store), scopeId, now).filter(lease => lease.userId === userId)
  const isThere = own.length > 0 || staysIn(store).has(userId)
  const online = isThere && accounts(store).get(userId)?.status !== 'invisible'
  return { scopeId, userId, online, idle: online && own.length > 0 && own.every(({ idle }) => idle) }
}

/** Tells every place of the person that they are to be seen there now, or no more. */
export function tellStatus(context: Change, userId: string) {
  const { store, publish } = context
  const chats = [...directChats(store).values()].filter(chat => chat.members.some(({ id }) => id === userId))
  for (const { placeId } of [...serversOf(store, userId), ...chats])
    publish(presence, 'statusChanged', statusOf(context, placeId, userId))
}

/** Ends the typing of a person who has sent what they wrote, or thrown it away. */
export function endTyping({ store, publish }: Change, scopeId: string, userId: string) {
  const key = `${scopeId} ${userId}`
  if (!typings(store).get(key)) return
  typings(store).remove(key)
  publish(presence, 'typingChanged', { scopeId, userId, typing: false })
}

const SWEEP_MS = 5000

/** Drops what has lapsed, and tells of those who silently went away. Answers the function that ends it. */
export function sweepPresence(change: MakeChange): () => void {
  const timer = setInterval(() => change(sweep), SWEEP_MS)
  return () => clearInterval(timer)
}

function sweep(context: Change) {
  const { store, now, publish } = context
  for (const { scopeId, userId } of dropLapsed(leases(store), now)) {
    const status = statusOf(context, scopeId, userId)
    if (!status.online) publish(presence, 'statusChanged', status)
  }
  for (const [userId, until] of staysIn(store)) {
    if (until > Date.now()) continue
    staysIn(store).delete(userId)
    tellStatus(context, userId)
  }
  dropLapsed(typings(store), now)
  dropLapsed(cursors(store), now)
  dropLapsed(anchors(store), now)
}

function dropLapsed<Row extends { readonly expiresAt: string }>(table: Table<Row>, now: string): Row[] {
  const lapsed = [...table.entries()].filter(([, { expiresAt }]) => expiresAt <= now)
  for (const [key] of lapsed) table.remove(key)
  return lapsed.map(([, row]) => row)
}
