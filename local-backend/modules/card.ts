import { card } from '#modules/card/contract.ts'
import type { Card } from '#modules/card/data.ts'
import {
  cardComments,
  cardHistory,
  cards,
  inBoardOrder,
  orderAtEnd,
  recordLine,
  saveCard,
  tellOwner,
} from '../places/cards.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { cardFor, changeCard, projectFor } from './card-access.ts'
import { changeHandlers } from './card-changes.ts'
import { commentHandlers } from './card-comments.ts'
import { syncHandlers } from './card-sync.ts'
import { feedOnly } from './feed-only.ts'

/** The number that each project gave last. Numbers of removed cards don't come back. */
const lastNumbers = (store: Store) => store.table<number>('cardNumbers')

export const cardModule = defineHandlers(card, {
  create({ threadId, ...fields }, context) {
    const { store, userId, now, newId, refuse, emit } = context
    const { projectId, parentId } = fields
    const { slug } = projectFor(context, projectId, 'write')
    if (parentId && !cards(store, projectId).get(parentId)) throw refuse('PARENT_NOT_FOUND')
    const number = (lastNumbers(store).get(projectId) ?? 0) + 1
    lastNumbers(store).put(projectId, number)
    const made = saveCard(context, {
      body: '',
      intent: '',
      priority: 'none',
      tags: [],
      ...fields,
      id: newId(),
      number,
      key: `${prefixOf(store, projectId, slug)}-${number}`,
      state: 'open',
      order: orderAtEnd(store, projectId, 'open'),
      threadIds: threadId ? [threadId] : [],
      blockedByIds: [],
      attachments: [],
      createdBy: userId,
      createdAt: now,
      updatedAt: now,
    })
    emit('created', made)
    recordLine(context, made, 'made')
    return made
  },

  ...changeHandlers,

  begin: (input, context) => move(context, input, 'inProgress'),
  block: (input, context) => move(context, input, 'blocked'),
  finish: (input, context) => move(context, input, 'done'),
  reopen: (input, context) => move(context, input, 'open'),

  ...commentHandlers,

  merged: ({ number, title, ...on }, context) =>
    recordLine(context, cardFor(context, on, 'write'), 'merged', `#${number} ${title}`),

  remove(on, context) {
    const { store, userId, now, emit } = context
    const known = cardFor(context, on, 'write')
    const { id, projectId } = known
    cards(store, projectId).remove(id)
    tellOwner(context, known, undefined)
    for (const table of [cardComments(store, projectId), cardHistory(store, projectId)]) {
      const about = [...table.values()].filter(({ cardId }) => cardId === id)
      for (const row of about) table.remove(row.id)
    }
    const removed = { id, projectId, removedBy: userId, removedAt: now }
    emit('removed', removed)
    for (const other of cards(store, projectId).values()) {
      const parentId = other.parentId === id ? undefined : other.parentId
      changeCard(context, other, { parentId, blockedByIds: other.blockedByIds.filter(blocker => blocker !== id) })
    }
    return removed
  },

  ...syncHandlers,

  applyExternalIssue: feedOnly,
  removeExternalIssue: feedOnly,
  applyExternalComment: feedOnly,
  removeExternalComment: feedOnly,

  get: (on, context) => cardFor(context, on, 'read'),

  history(on, context) {
    const { id, projectId } = cardFor(context, on, 'read')
    return [...cardHistory(context.store, projectId).values()].filter(({ cardId }) => cardId === id)
  },

  list({ projectId }, context) {
    projectFor(context, projectId, 'read')
    return inBoardOrder(cards(context.store, projectId).values())
  },
})

/** What the keys of a project's cards begin with, such as VOYA, or VOYA2 where another project has that already. */
function prefixOf(store: Store, projectId: string, slug: string): string {
  const prefixes = store.table<string>('cardPrefixes')
  const known = prefixes.get(projectId)
  if (known !== undefined) return known
  const taken = new Set(prefixes.values())
  const letters = slug.replaceAll('-', '').slice(0, 4).toUpperCase()
  let prefix = letters
  for (let count = 2; taken.has(prefix); count++) prefix = letters + count
  prefixes.put(projectId, prefix)
  return prefix
}

type Move = { readonly projectId: string; readonly id: string; readonly order?: number | undefined }

function move(context: Caller, { order, ...on }: Move, state: Card['state']): Card {
  const known = cardFor(context, on, 'write')
  if (known.state === state) return known
  const { store, publish } = context
  const moved = saveCard(context, { ...known, state, order: order ?? orderAtEnd(store, known.projectId, state) })
  publish(card, 'moved', { ...moved, from: known.state })
  recordLine(context, moved, 'moved', state)
  return moved
}
