import type { Message } from '#modules/message/data.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import { itemsOf, openItem, retitleItem, settleItem } from './inbox.ts'

const MAX_TITLE = 300

export const mentionTitle = ({ text }: Message) => shortLine(text, MAX_TITLE)

/** Somebody was named in a message; `parentId` is the channel of the thread that it was said in. */
export function openMention(change: Change, userId: string, message: Message, parentId?: string) {
  const { id, placeId, at } = message
  const title = mentionTitle(message)
  openItem(change, { userId, key: `message:${id}`, kind: 'mention', title, placeId, thingId: id, at, parentId })
}

/** A message was edited: who is still named reads its new words, and nobody else waits for it. */
export function changeMentions(change: Change, before: readonly string[], after: readonly string[], message: Message) {
  for (const userId of after) retitleItem(change, userId, `message:${message.id}`, mentionTitle(message))
  const gone = before.filter(userId => !after.includes(userId))
  dropMention(change, gone, message.id)
}

/** A message was taken away. Answers for whom that took it off their list, so that it can come back. */
export function dropMention(change: Change, people: readonly string[], messageId: string): string[] {
  return people.filter(userId => settleItem(change, { userId, key: `message:${messageId}`, at: change.now }))
}

/** Settles the mentions of a person in messages that they have read. */
export function settleMentions(change: Change, userId: string, placeId: string, readThrough: string) {
  for (const { kind, state, key, at, ...item } of itemsOf(change.store, userId)) {
    const isRead = kind === 'mention' && item.placeId === placeId && at <= readThrough
    if (isRead && state === 'open') settleItem(change, { userId, key, at: change.now })
  }
}
