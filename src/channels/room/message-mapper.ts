import type { Message, Row } from '#modules/message/data.ts'
import {
  authorNameOf,
  type ChatNativeMessage,
  type MessageSurroundings,
  personName,
  timelineEntryToMessage,
} from '../messages/chat-message.ts'
import { keyOf, type LoadedRows } from './loaded-rows.ts'
import { rememberResults } from './remember-results.ts'

/** Turns rows into messages, and gives the same message again until something in it has changed. */
export function createMessageMapper() {
  const remember = rememberResults<Row, ChatNativeMessage | undefined>()
  return (
    rows: readonly Row[],
    channelId: string,
    around: MessageSurroundings,
    missing: LoadedRows['missing'],
  ): readonly ChatNativeMessage[] =>
    rows.flatMap((row, index) => {
      const isAfterGap = index > 0 && missing.has(keyOf(row))
      const make = () => {
        const message = timelineEntryToMessage(row, channelId, around)
        return message && isAfterGap ? { ...message, isAfterGap } : message
      }
      return remember(row, [isAfterGap, ...factsOf(row, around)], make) ?? []
    })
}

/** All that a message shows besides itself. */
function factsOf(row: Row, around: MessageSurroundings): readonly unknown[] {
  if (row.type !== 'message') return []
  const { message } = row
  const { id, replyTo, reactions } = message
  const { viewerId, pinnedIds, messagesById, threads, unreadIds, accounts } = around
  const thread = threads?.get(id)
  const answered = replyTo === undefined ? undefined : messagesById?.get(replyTo)
  const facts: unknown[] = [authorNameOf(message, accounts), viewerId, pinnedIds?.has(id), thread]
  if (thread) facts.push(unreadIds?.has(thread.id))
  if (replyTo !== undefined) facts.push(answered, answered && authorNameOf(answered, accounts))
  for (const { users } of reactions) for (const user of users) facts.push(personName(user, accounts))
  return facts
}

/** Whose names the rows show. */
export function peopleIn(messages: Iterable<Message | null>): readonly string[] {
  const ids = new Set<string>()
  for (const message of messages) {
    if (!message) continue
    const { author, reactions } = message
    if (author.kind === 'person') ids.add(author.id)
    for (const { users } of reactions) for (const user of users) ids.add(user)
  }
  return [...ids]
}
