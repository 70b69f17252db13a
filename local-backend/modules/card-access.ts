import { card as contract } from '#modules/card/contract.ts'
import type { Card, Change as HistoryLine } from '#modules/card/data.ts'
import type { Project } from '#modules/project/data.ts'
import { cards, recordLine, saveCard } from '../places/cards.ts'
import { projectOf } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { Caller } from '../server/handlers.ts'

type OnCard = { readonly projectId: string; readonly id: string }

export function projectFor({ store, userId }: Caller<never>, projectId: string, right: 'read' | 'write'): Project {
  const project = projectOf(store, userId, projectId, right)
  if (!project) throw notAllowed()
  return project
}

/** A card of a project in which the caller has the right. */
export function cardFor(context: Caller, { projectId, id }: OnCard, right: 'read' | 'write'): Card {
  projectFor(context, projectId, right)
  const card = cards(context.store, projectId).get(id)
  if (!card) throw context.refuse('NOT_FOUND')
  return card
}

/** Changes a card apart from its column. What is as asked already makes no news. */
export function changeCard(
  context: Caller<never>,
  card: Card,
  fields: Partial<Card>,
  kind?: HistoryLine['kind'],
  detail?: string,
): Card {
  const changed = { ...card, ...fields }
  if (JSON.stringify(changed) === JSON.stringify(card)) return card
  const saved = saveCard(context, changed)
  context.publish(contract, 'updated', saved)
  if (kind) recordLine(context, saved, kind, detail)
  return saved
}
