import { message as messages } from '#modules/message/contract.ts'
import { presence } from '#modules/presence/contract.ts'
import { bots } from '../places/bots.ts'
import { messagesIn, say } from '../places/messages.ts'
import { seenPlace } from '../places/places.ts'
import { typings } from '../places/presence.ts'
import type { Change } from '../server/change.ts'
import { timeAfter } from '../server/fields.ts'
import { definePlay, type Step } from './plays.ts'

/** One message of a bot, that answers another one. */
export type Speech = {
  readonly botId: string
  readonly placeId: string
  readonly messageId: string
  readonly replyTo: string
}

/** What a person asked a bot for. */
export type Wish = { readonly speech: Speech; readonly personId: string; readonly wish: string }

const LISTEN_MS = 400
const THINK_MS = 900
const WRITE_MS = 150
const WORDS_AT_ONCE = 4

/** A bot types for a moment, then writes a few words at a time into one message. */
export const writes = (speech: Speech, text: string): Step[] => [
  { afterMs: LISTEN_MS, run: change => type(change, speech) },
  ...growing(text).map((part, index) => ({
    afterMs: index === 0 ? THINK_MS : WRITE_MS,
    run: (change: Change) => write(change, speech, part),
  })),
]

/** A bot says one thing more. */
export const report = definePlay('bot reports', ({ speech, text }: { speech: Speech; text: string }) =>
  writes(speech, text),
)

/** `One two`, `One two three four`, … up to the whole text. */
export function growing(text: string): string[] {
  const words = text.match(/\S+\s*/g) ?? []
  const ends = words.flatMap((_, index) => ((index + 1) % WORDS_AT_ONCE === 0 ? index + 1 : []))
  return [...ends.filter(end => end < words.length), words.length].map(end => words.slice(0, end).join('').trimEnd())
}

function type({ store, now, publish }: Change, { botId, placeId }: Speech): boolean {
  const bot = bots(store).get(botId)
  if (!bot || bot.paused) return false
  const typing = { scopeId: placeId, userId: botId, name: bot.name, expiresAt: timeAfter(now, THINK_MS * 2) }
  typings(store).put(`${placeId} ${botId}`, typing)
  publish(presence, 'typingChanged', { ...typing, typing: true })
  return true
}

function write(change: Change, { botId, placeId, messageId, replyTo }: Speech, text: string): boolean {
  const { store, publish } = change
  const place = seenPlace(store, botId, placeId)
  const bot = bots(store).get(botId)
  if (!place || !bot || bot.paused) return false
  const stored = messagesIn(store, placeId).get(messageId)
  if (!stored) {
    typings(store).remove(`${placeId} ${botId}`)
    publish(presence, 'typingChanged', { scopeId: placeId, userId: botId, typing: false })
    say(change, place, botId, { id: messageId, kind: 'bot', text, replyTo })
    return true
  }
  if (stored.removed) return false
  const message = { ...stored.message, text }
  messagesIn(store, placeId).put(messageId, { ...stored, message })
  publish(messages, 'edited', message)
  return true
}
