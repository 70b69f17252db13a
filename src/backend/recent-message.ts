import { z } from '#core/zod.ts'
import { dateTime, id } from '#modules/fields.ts'
import { Author, Row } from '#modules/message/data.ts'

/** Stands for the cursor before a full page of recent messages, which come without one. */
export const UNKNOWN_CURSOR = ''

/** A line in the form that backends gave before messages had rows. */
const FlatLine = z.object({
  id,
  authorId: z.string(),
  authorKind: z.string(),
  authorName: z.string(),
  text: z.string(),
  at: dateTime,
})

/** A recent message as a row of the channel's history, or nothing when it can't be read. */
export function toMessageRow(channelId: string, element: unknown): Row | undefined {
  const row = Row.safeParse(element)
  if (row.success) return row.data
  const line = FlatLine.safeParse(element).data
  if (!line) return undefined
  const { authorId, authorKind, ...said } = line
  const kind = Author.shape.kind.safeParse(authorKind).data ?? 'person'
  return Row.safeParse({
    type: 'message',
    message: {
      ...said,
      placeId: `channel:${channelId}`,
      author: { kind, id: authorId },
      kind: kind === 'bot' ? 'bot' : 'text',
      attachments: [],
      reactions: [],
    },
  }).data
}
