import { card as contract } from '#modules/card/contract.ts'
import { cardStates, type Card, type Change as HistoryLine, type Comment } from '#modules/card/data.ts'
import { isBlocked } from '../people/blocks.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { openItem, settleItem } from './inbox.ts'
import { seesScope } from './scopes.ts'

export const cards = (store: Store, projectId: string) => store.table<Card>(`cards ${projectId}`)
export const cardComments = (store: Store, projectId: string) => store.table<Comment>(`cardComments ${projectId}`)
export const cardHistory = (store: Store, projectId: string) => store.table<HistoryLine>(`cardHistory ${projectId}`)

/** Whose change it is. */
type Deed = Change & { readonly userId: string }

/** Keeps a new or changed card, and tells whom it now needs. The caller publishes what happened. */
export function saveCard(deed: Deed, card: Card): Card {
  const { store, now } = deed
  const before = cards(store, card.projectId).get(card.id)
  const saved = { ...card, updatedAt: now }
  cards(store, card.projectId).put(card.id, saved)
  tellOwner(deed, before, saved)
  return saved
}

export function recordLine(
  { store, userId, now, newId, publish }: Deed,
  card: Card,
  kind: HistoryLine['kind'],
  detail?: string,
) {
  const { id: cardId, projectId } = card
  const line = { id: newId(), cardId, projectId, kind, by: userId, at: now, detail: detail?.slice(0, 2000) }
  cardHistory(store, projectId).put(line.id, line)
  publish(contract, 'recorded', line)
  return line
}

/** A card is on its owner's list until it is done. */
export function tellOwner(deed: Deed, before: Card | undefined, after: Card | undefined) {
  const { userId, now: at } = deed
  const [was, is] = [before, after].map(card =>
    card?.owner?.kind === 'person' && card.state !== 'done' ? card.owner.id : undefined,
  )
  if (was === is) return
  if (before && was) settleItem(deed, { userId: was, key: `card:${before.id}`, at })
  // A card may be given to somebody who doesn't see it yet.
  if (!after || !is || is === userId || !seesScope(deed.store, is, after.projectId)) return
  if (isBlocked(deed.store, is, userId)) return
  const { id: thingId, projectId: placeId, title } = after
  openItem(deed, { userId: is, key: `card:${thingId}`, kind: 'card', title, placeId, thingId, at })
}

/** By column, from top to bottom. */
export const inBoardOrder = (list: Iterable<Card>): Card[] =>
  [...list].sort((a, b) => cardStates.indexOf(a.state) - cardStates.indexOf(b.state) || a.order - b.order)

/** Behind the last card of a column. */
export function orderAtEnd(store: Store, projectId: string, state: Card['state']): number {
  const column = [...cards(store, projectId).values()].filter(card => card.state === state)
  return Math.max(0, ...column.map(({ order }) => order)) + 1
}
