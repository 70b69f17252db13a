import type { CardHit, MessageHit, Page, ThreadHit } from '#modules/search/data.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'

/** What the pane draws of one kind. */
export type SearchResultsPage<Row> = {
  readonly total: number
  /** From 0. */
  readonly page: number
  readonly pages: number
  readonly hits: readonly Row[]
}

export type MessageRow = {
  readonly id: string
  readonly author: AvatarMember
  readonly at: number
  readonly text: string
  readonly files: readonly string[]
  /** Empty in a direct chat. */
  readonly channel: string
  readonly thread?: string
}
export type CardRow = Omit<CardHit, 'updatedAt'> & { readonly updatedAt: number }
export type ThreadRow = Omit<ThreadHit, 'updatedAt'> & { readonly updatedAt: number }

/** The messages, cards or threads of a page. An index that can't count leaves the numbers out. */
export function toResultsPage<Kind extends 'message' | 'card' | 'thread', Row>(
  found: Page,
  kind: Kind,
  toRow: (hit: Extract<Page['hits'][number], { kind: Kind }>) => Row,
): SearchResultsPage<Row> {
  const hits = found.hits.filter((hit): hit is Extract<typeof hit, { kind: Kind }> => hit.kind === kind).map(toRow)
  const { total = hits.length, page = 0, pages = 1 } = found
  return { total, page, pages, hits }
}

export const toMessageRow =
  (authorOf: (hit: MessageHit) => AvatarMember) =>
  (hit: MessageHit): MessageRow => ({
    id: hit.id,
    author: authorOf(hit),
    at: Date.parse(hit.at),
    text: hit.text,
    files: hit.attachments,
    channel: hit.title,
    ...(hit.thread && { thread: hit.thread.name }),
  })

export const toCardRow = (card: CardHit): CardRow => ({ ...card, updatedAt: Date.parse(card.updatedAt) })
export const toThreadRow = (thread: ThreadHit): ThreadRow => ({ ...thread, updatedAt: Date.parse(thread.updatedAt) })
