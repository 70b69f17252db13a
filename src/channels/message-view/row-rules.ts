import { replyText } from '#src/conversation/bot-reply/reply-text.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { isSameDay } from '#src/lib/time/format-time.ts'

/** What somebody adds within five minutes stands under the same name. */
const GROUP_MS = 300_000

export const rowKeyOf = ({ rowKey, id }: Pick<RowMessage, 'id' | 'rowKey'>): string => rowKey ?? id

/** Two people may share a name, so that counts only for the place's own workers, which have no id. */
function isSameAuthor(one: RowMessage, other: RowMessage): boolean {
  if (!one.authorId && !other.authorId) return one.author.name === other.author.name
  return one.authorId === other.authorId && Boolean(one.author.bot) === Boolean(other.author.bot)
}

const isPlaceLine = ({ event, pin, joined, mod, record }: RowMessage) =>
  Boolean(event ?? pin ?? mod ?? record) || joined === true

/** Whether the message stands under the one before without a name of its own. */
export function isContinued(message: RowMessage, previous: RowMessage | undefined): boolean {
  if (!previous || isPlaceLine(previous) || message.reply || message.replyTo) return false
  const isSoon = message.at - previous.at < GROUP_MS && isSameDay(message.at, previous.at)
  return isSoon && isSameAuthor(message, previous)
}

/** The replies whose changes can be undone, and those that can be tried again: of each author only the last. */
export function replyActions(messages: readonly RowMessage[]) {
  const undoable = new Set<string>()
  const retryable = new Set<string>()
  const [undone, replied] = [[] as RowMessage[], [] as RowMessage[]]
  for (const message of messages.toReversed()) {
    const { id, reply } = message
    if (!reply) continue
    const isLast = (later: readonly RowMessage[]) => !later.some(other => isSameAuthor(other, message))
    if (reply.undo === 'ready' && isLast(undone)) undoable.add(id)
    if (reply.status === 'error' && isLast(replied)) retryable.add(id)
    if ((reply.undo === 'ready' || reply.undo === 'undoing') && isLast(undone)) undone.push(message)
    if (isLast(replied)) replied.push(message)
  }
  return { undoable, retryable }
}

/** What the browser's search finds in a message. */
export const findableText = ({ author, text, reply }: RowMessage): string =>
  `${author.name} ${reply ? replyText(reply) : text}`
