import type { RowMessage } from '../message-row/row-message.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'

/** What a bot wrote, without the rest of what it did. */
export const replyText = ({ parts }: Pick<BotReply, 'parts'>): string =>
  parts.map(part => (part.type === 'text' ? part.text : '')).join('')

export const isWorking = ({ status }: Pick<BotReply, 'status'>): boolean =>
  status === 'thinking' || status === 'streaming'

/** The bot has begun, but there is nothing to show yet. */
export const isBareThinking = ({ reply }: Pick<RowMessage, 'reply'>): boolean =>
  reply !== undefined && reply.status === 'thinking' && reply.parts.length === 0
