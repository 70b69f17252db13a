import type { Card } from '#modules/card/data.ts'

export type RelatedCards = {
  readonly parent?: Card
  readonly subIssues: readonly Card[]
  readonly blockedBy: readonly Card[]
  readonly blocks: readonly Card[]
  readonly parentChoices: readonly Card[]
  readonly blockerChoices: readonly Card[]
  readonly hasAnyRelation: boolean
}

/** How a card stands to the others of its project, and how it could. */
export function cardRelations(card: Card, cards: readonly Card[]): RelatedCards {
  const { id, parentId, blockedByIds } = card
  const family = withDescendants(id, cards)
  const parent = cards.find(other => other.id === parentId)
  const subIssues = cards.filter(other => other.parentId === id)
  const blockedBy = blockedByIds.flatMap(blocker => cards.find(other => other.id === blocker) ?? [])
  const blocks = cards.filter(other => other.blockedByIds.includes(id))
  return {
    ...(parent && { parent }),
    subIssues,
    blockedBy,
    blocks,
    parentChoices: cards.filter(other => !family.has(other.id)),
    blockerChoices: cards.filter(other => other.id !== id && !blockedByIds.includes(other.id)),
    hasAnyRelation: parent !== undefined || subIssues.length + blockedBy.length + blocks.length > 0,
  }
}

/** The card and all below it. It ends also when stored parents form a circle. */
function withDescendants(id: string, cards: readonly Card[]): ReadonlySet<string> {
  const found = new Set([id])
  for (let size = 0; size < found.size;) {
    size = found.size
    for (const { id: child, parentId } of cards) if (parentId !== undefined && found.has(parentId)) found.add(child)
  }
  return found
}

export type Attachment = Card['attachments'][number]

export const attachmentKey = ({ kind, id }: Pick<Attachment, 'kind' | 'id'>): string => `${kind}:${id}`

/** What of the project isn't attached to the card yet. */
export function attachableItems({ attachments }: Card, candidates: readonly Attachment[]): readonly Attachment[] {
  const attached = new Set(attachments.map(attachmentKey))
  return candidates.filter(candidate => !attached.has(attachmentKey(candidate)))
}
