import type { ChatNativeSelf } from '#src/people/looks/chat-person.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import type { PendingSend } from './chat-outbox.ts'

/** A message that is still on its way, as a row among the stored ones. */
export function pendingMessageRow(
  pending: PendingSend,
  messages: readonly ChatNativeMessage[],
  me: Pick<ChatNativeSelf, 'id' | 'name' | 'display'> | undefined,
): ChatNativeMessage {
  const { key, channelId, text, replyTo, at, state, problem } = pending
  const authorId = me?.id ?? ''
  return {
    kind: 'text',
    id: key,
    channel_id: channelId,
    author_id: authorId,
    author_name: me?.display || me?.name || 'You',
    author: { kind: 'person', id: authorId },
    text,
    created_at: at,
    attachments: [],
    ...(replyTo !== undefined && answered(messages.find(({ id }) => id === replyTo))),
    reactions: [],
    pinned: false,
    embeds: [],
    live: true,
    outgoing: state,
    ...(problem !== undefined && { problem }),
  }
}

function answered(message: ChatNativeMessage | undefined): Pick<ChatNativeMessage, 'reply_to'> {
  if (!message) return {}
  const { id, author, author_id, author_name, text, attachments, created_at, kind } = message
  const bot = kind === 'bot' || author.kind === 'bot'
  return { reply_to: { id, author_id, author_name, text, files: attachments.length, bot, at: created_at } }
}
