import type { Message } from '#modules/message/data.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import { itemsOf, openItem, settleItem } from './inbox.ts'

const MAX_TITLE = 300

/** Somebody was named in a message. */
export function openMention(change: Change, userId: string, { id, placeId, text, at }: Message) {
  const title = shortLine(text, MAX_TITLE)
  openItem(change, { userId, key: `message:${id}`, kind: 'mention', title, placeId, thingId: id, at })
}

/** A message was taken away. Answers for whom that took it off their list, so that it can come back. */
export function dropMention(change: Change, people: readonly string[], messageId: string): string[] {
  return people.filter(userId => settleItem(change, { userId, key: `message:${messageId}`, at: change.now }))
}

/** Who has read a message knows that it names them. */
export function settleMentions(change: Change, userId: string, placeId: string, readThrough: string) {
  for (const { kind, state, key, at, ...item } of itemsOf(change.store, userId)) {
    const isRead = kind === 'mention' && item.placeId === placeId && at <= readThrough
    if (isRead && state === 'open') settleItem(change, { userId, key, at: change.now })
  }
}
