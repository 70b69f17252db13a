import { joinSentences } from '#kit/collections/announcer.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { toPlainText } from '#src/lib/markdown/plain-text.ts'
import { counted } from '#src/lib/counted.ts'
import { isWorking, replyText } from '../bot-reply/reply-text.ts'
import type { RowMessage } from '../message-row/row-message.ts'
import { moderationText } from '../system-rows/moderation-text.ts'
import type { News } from './tell-news.ts'

/** Longer messages are cut when they are spoken. */
const MAX_SPOKEN = 1000

/** A text as it is spoken. */
export const spokenText = (text: string): string =>
  joinSentences(toPlainText(text, { lines: true, within: MAX_SPOKEN }).split('\n'))

/** What is told of a message that has arrived, or of a bot's that has changed. Nothing while the bot writes. */
export function newsOfRow(m: RowMessage, viewerId: string): News | undefined {
  const { id: key, author, reply, mine, outgoing, mentionsMe } = m
  if (outgoing) return undefined
  if (reply) return newsOfReply(m, reply)
  const line = lineText(m)
  if (line !== undefined) return m.authorId === viewerId ? undefined : { key, words: () => line }
  if (mine) return { key, words: () => SENT, is: 'own' }
  if (mentionsMe) return { key, words: () => `${author.name} mentioned you: ${saidIn(m)}`, is: 'to them' }
  return { key, words: () => `${author.name}: ${saidIn(m)}` }
}

export const SENT = 'Sent'

/** A bot's reply as it is spoken. */
export const repliedText = (name: string, text: string): string => `${name} replied. ${spokenText(text)}`

function newsOfReply({ id, author: { name } }: RowMessage, reply: BotReply): News | undefined {
  for (const part of reply.parts) {
    if (part.type === 'approval' && part.status === 'pending')
      return { key: part.key, words: () => `${name} wants to: ${part.what}`, is: 'to them' }
    if (part.type === 'ask' && part.status === 'waiting')
      return { key: part.id, words: () => `${name} asks: ${part.request}`, is: 'to them' }
  }
  if (isWorking(reply)) return undefined
  const hasFailed = reply.status === 'error'
  return { key: id, words: () => (hasFailed ? `${name} couldn't finish` : repliedText(name, replyText(reply))) }
}

/** What a message says, also without a word. */
export function saidIn({ text, reply, files = [], gif, forwarded }: RowMessage): string {
  const [file, ...others] = files
  const attached = file && (others.length > 0 ? counted(files.length, 'file') : file.name)
  const copied = forwarded && `Forwarded from ${forwarded.author}: ${spokenText(forwarded.text)}`
  return [spokenText(reply ? replyText(reply) : text), copied, gif && `GIF ${gif.title}`.trim(), attached]
    .filter(Boolean)
    .join('. ')
}

/** What the place writes about itself. */
function lineText({ author, text, joined, mod, pin, event }: RowMessage): string | undefined {
  if (joined) return text || `${author.name} joined the server.`
  if (mod) return `${mod.by} ${moderationText(mod)}`
  if (pin) return `${pin.by} pinned a message`
  if (!event) return undefined
  const { kind, by, bot, project, lead } = event
  if (kind === 'dismissed') return `${bot} has left`
  if (project) return `${by} started this project`
  return lead ? `${by} started a thread` : `${by} created a bot, ${bot}`
}
