import type { changeCommands } from '#modules/card/change-commands.ts'
import type { card } from '#modules/card/contract.ts'
import type { Card } from '#modules/card/data.ts'
import { cards } from '../places/cards.ts'
import { givenFields } from '../server/fields.ts'
import type { Caller, Handlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { cardFor, changeCard } from './card-access.ts'

export const changeHandlers: Pick<Handlers<typeof card>, keyof typeof changeCommands> = {
  rename: ({ title, ...on }, context) =>
    changeCard(context, cardFor(context, on, 'write'), { title }, 'changed', 'Changed the title'),

  update({ projectId, id, ...fields }, context) {
    const changed = Object.keys(givenFields(fields)).join(', ').replace('intent', 'aim')
    const known = cardFor(context, { projectId, id }, 'write')
    return changeCard(context, known, givenFields(fields), 'changed', `Changed the ${changed}`)
  },

  propose({ projectId, id, ...change }, context) {
    const proposal = { ...change, by: context.userId, at: context.now }
    const known = cardFor(context, { projectId, id }, 'write')
    return changeCard(context, known, { proposal }, 'changed', 'Proposed a change')
  },

  agree(on, context) {
    const known = cardFor(context, on, 'write')
    if (!known.proposal) throw context.refuse('NO_PROPOSAL')
    const { body = known.body, intent = known.intent } = known.proposal
    return changeCard(context, known, { body, intent, proposal: undefined }, 'changed', 'Agreed to the proposed change')
  },

  decline(on, context) {
    const known = cardFor(context, on, 'write')
    if (!known.proposal) throw context.refuse('NO_PROPOSAL')
    return changeCard(context, known, { proposal: undefined }, 'changed', 'Turned down the proposed change')
  },

  addThread: ({ threadId, ...on }, context) =>
    putThread(context, cardFor(context, on, 'write'), threadId, 'threadAdded'),
  claim: ({ threadId, ...on }, context) => putThread(context, cardFor(context, on, 'write'), threadId, 'claimed'),

  removeThread({ threadId, ...on }, context) {
    const known = cardFor(context, on, 'write')
    const threadIds = known.threadIds.filter(other => other !== threadId)
    return changeCard(context, known, { threadIds }, 'threadRemoved', threadId)
  },

  setOwner: ({ owner, ...on }, context) => changeCard(context, cardFor(context, on, 'write'), { owner }, 'ownerSet'),

  setTags({ tags: given, ...on }, context) {
    const tags = [...new Set(given)]
    return changeCard(context, cardFor(context, on, 'write'), { tags }, 'tagged', tags.join(', '))
  },

  setPriority: ({ priority, ...on }, context) =>
    changeCard(context, cardFor(context, on, 'write'), { priority }, 'prioritySet', priority),

  setDueDate: ({ dueAt, ...on }, context) =>
    changeCard(context, cardFor(context, on, 'write'), { dueAt }, 'dueDateSet', dueAt ?? ''),

  setParent({ parentId, ...on }, context) {
    const { store, refuse } = context
    const known = cardFor(context, on, 'write')
    if (parentId === known.id) throw refuse('SELF_LINK')
    const parent = parentId && cards(store, known.projectId).get(parentId)
    if (parentId && !parent) throw refuse('PARENT_NOT_FOUND')
    if (parent && leadsTo(store, parent, known.id, ({ parentId: next }) => (next ? [next] : []))) {
      throw refuse('CYCLE_DETECTED')
    }
    return changeCard(context, known, { parentId }, 'parentSet', parentId ?? '')
  },

  addBlocker({ blockerId, ...on }, context) {
    const { store, refuse } = context
    const known = cardFor(context, on, 'write')
    if (blockerId === known.id) throw refuse('SELF_LINK')
    const blocker = cards(store, known.projectId).get(blockerId)
    if (!blocker) throw refuse('BLOCKER_NOT_FOUND')
    if (leadsTo(store, blocker, known.id, card => card.blockedByIds)) throw refuse('CYCLE_DETECTED')
    const blockedByIds = [...new Set([...known.blockedByIds, blockerId])]
    return changeCard(context, known, { blockedByIds }, 'blockerAdded', blocker.key)
  },

  removeBlocker({ blockerId, ...on }, context) {
    const known = cardFor(context, on, 'write')
    const blockedByIds = known.blockedByIds.filter(other => other !== blockerId)
    return changeCard(context, known, { blockedByIds }, 'blockerRemoved')
  },

  attach({ attachment, ...on }, context) {
    const known = cardFor(context, on, 'write')
    const others = known.attachments.filter(({ kind, id }) => kind !== attachment.kind || id !== attachment.id)
    return changeCard(context, known, { attachments: [...others, attachment] }, 'attachmentAdded', attachment.name)
  },

  detach({ kind, attachmentId, ...on }, context) {
    const known = cardFor(context, on, 'write')
    const gone = known.attachments.find(file => file.kind === kind && file.id === attachmentId)
    const attachments = known.attachments.filter(file => file !== gone)
    return changeCard(context, known, { attachments }, 'attachmentRemoved', gone?.name)
  },

  place: ({ order, ...on }, context) => changeCard(context, cardFor(context, on, 'write'), { order }),
}

/** A thread that is on the card already stays where it is. */
const putThread = (context: Caller, known: Card, threadId: string, kind: 'threadAdded' | 'claimed') =>
  changeCard(context, known, { threadIds: [...new Set([...known.threadIds, threadId])] }, kind, threadId)

/** Whether a card is reached from another by its links. */
function leadsTo(store: Store, from: Card, id: string, linksOf: (card: Card) => readonly string[]): boolean {
  const seen = new Set([from.id])
  for (const other of seen) {
    const card = cards(store, from.projectId).get(other)
    for (const next of card ? linksOf(card) : []) seen.add(next)
  }
  return seen.has(id)
}
