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
  const [first, last] = [items[0]?.at ?? -Infinity, items.at(-1)?.at ?? Infinity]
  const known = new Set(items.flatMap(({ record }) => (record ? [`${record.kind}:${record.id}`] : [])))
  const missing = entries.filter(
    ({ kind, id, at }) => (done || at >= first) && (latest || at <= last) && !known.has(`${kind}:${id}`),
  )
  if (missing.length === 0) return items
  const rows = missing.map(({ kind, id, at }): RowMessage => ({
    id: `${kind}:${id}`,
    author: memberLook('', 'Someone'),
    authorId: '',
    at,
    text: '',
    record: { kind, id, project: channelId },
  }))
  return [...items, ...rows].toSorted((one, other) => one.at - other.at)
}
