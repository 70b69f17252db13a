import type { ReplyPart } from '#modules/message/bot-reply.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'

/** What of the place's history the items cover. */
type Loaded = { readonly done: boolean; readonly latest: boolean }

/** Puts records among the messages at their times. Those from before or after what is loaded wait for their turn. */
export function withRecordRows(
  items: readonly RowMessage[],
  entries: readonly TimelineEntry[],
  channelId: string,
  memberLook: (id: string, name: string) => AvatarMember,
  { done, latest }: Loaded,
): readonly RowMessage[] {
  if (entries.length === 0) return items
  const inReplies = new Set(items.flatMap(({ reply }) => reply?.parts.flatMap(askIdOf) ?? []))
  const isInReply = ({ kind, id }: Pick<TimelineEntry, 'kind' | 'id'>) => kind === 'ask' && inReplies.has(id)
  const [first, last] = [items[0]?.at ?? -Infinity, items.at(-1)?.at ?? Infinity]
  const known = new Set(items.flatMap(({ record }) => (record ? [`${record.kind}:${record.id}`] : [])))
  const missing = entries.filter(
    entry =>
      (done || entry.at >= first) &&
      (latest || entry.at <= last) &&
      !known.has(`${entry.kind}:${entry.id}`) &&
      !isInReply(entry),
  )
  const told = inReplies.size === 0 ? items : items.filter(({ record }) => !record || !isInReply(record))
  if (missing.length === 0) return told
  const rows = missing.map(({ kind, id, at }): RowMessage => ({
    id: `${kind}:${id}`,
    author: memberLook('', 'Someone'),
    authorId: '',
    at,
    text: '',
    record: { kind, id, project: channelId },
  }))
  return [...told, ...rows].toSorted((one, other) => one.at - other.at)
}

/** What a bot asks within its reply needs no row of its own. */
function askIdOf(part: ReplyPart): readonly string[] {
  if (part.type === 'approval') return [part.key]
  return part.type === 'ask' ? [part.id] : []
}
