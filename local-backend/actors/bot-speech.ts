import type { ChatPlaceId } from '#modules/fields.ts'
import type { BotReply, ReplyPart, ReplyPartOf } from '#modules/message/bot-reply.ts'
import { message as messages } from '#modules/message/contract.ts'
import { presence } from '#modules/presence/contract.ts'
import { nameOf } from '../people/accounts.ts'
import { tellUnread } from '../places/marks.ts'
import { isUnfinished, messagesIn, say } from '../places/messages.ts'
import { bots, seenPlace, type Place } from '../places/places.ts'
import { typings } from '../places/presence.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { timeAfter } from '../server/fields.ts'
import { definePlay, type Step } from './plays.ts'

/** One message of a bot, that answers another one. */
export type Speech = {
  readonly botId: string
  readonly placeId: ChatPlaceId
  readonly messageId: string
  readonly replyTo: string
  /** The person whom it works for. */
  readonly personId: string
}

/** What a person asked a bot for. */
export type Wish = { readonly speech: Speech; readonly wish: string }

const LISTEN_MS = 400
const THINK_MS = 900
const WRITE_MS = 150
const WORDS_AT_ONCE = 4

/** A bot types for a moment, then writes a few words at a time. */
export const writes = (speech: Speech, text: string): Step[] => [
  { afterMs: LISTEN_MS, run: change => type(change, speech) },
  ...growing(text).map((grown, index) => ({
    afterMs: index === 0 ? THINK_MS : WRITE_MS,
    run: (change: Change) =>
      tell(change, speech, ({ parts }) => ({
        parts: [...(index === 0 ? parts : parts.slice(0, -1)), { type: 'text', text: grown }],
      })),
  })),
]

type Deed = Omit<ReplyPartOf<'step'>, 'type' | 'status' | 'output'> & { readonly output?: string }

/** A bot does something, which stands in its reply. */
export const does = (speech: Speech, { output, ...deed }: Deed): Step[] => [
  { afterMs: LISTEN_MS, run: change => type(change, speech) },
  { afterMs: THINK_MS, run: change => add(change, speech, { ...deed, type: 'step', status: 'running' }) },
  {
    afterMs: THINK_MS,
    run: change =>
      tell(change, speech, ({ parts }) => ({
        parts: [...parts.slice(0, -1), { ...deed, output, type: 'step', status: 'done' }],
      })),
  },
]

/** The reply is over. */
export const ends = (speech: Speech, end: Partial<BotReply> = {}): Step => ({
  afterMs: WRITE_MS,
  run: change => tell(change, speech, () => ({ status: 'done', ...end })),
})

/** A bot says one thing more, and is done. */
export const report = definePlay(
  'bot reports',
  ({ speech, text, end }: { speech: Speech; text: string; end?: Partial<BotReply> }) => [
    ...writes(speech, text),
    ends(speech, end),
  ],
)

/** `One two`, `One two three four`, … up to the whole text. */
export function growing(text: string): string[] {
  const words = text.match(/\S+\s*/g) ?? []
  const ends = words.flatMap((_, index) => ((index + 1) % WORDS_AT_ONCE === 0 ? index + 1 : []))
  return [...ends.filter(end => end < words.length), words.length].map(end => words.slice(0, end).join('').trimEnd())
}

export const add = (change: Change, speech: Speech, part: ReplyPart) =>
  tell(change, speech, ({ parts }) => ({ parts: [...parts, part] }))

/** Shows the bot as typing until its reply is there, in which readers see it at work. */
function type({ store, now, publish }: Change, { botId, placeId, messageId }: Speech): boolean {
  if (messagesIn(store, placeId).get(messageId)) return true
  const bot = bots(store).get(botId)
  if (!bot || bot.paused) return false
  const typing = { scopeId: placeId, userId: botId, name: bot.name, expiresAt: timeAfter(now, THINK_MS * 2) }
  typings(store).put(`${placeId} ${botId}`, typing)
  publish(presence, 'typingChanged', { ...typing, typing: true })
  return true
}

/** Where a bot speaks, as long as it is there and isn't paused. */
export function placeOf(store: Store, { botId, placeId }: Speech): Place | undefined {
  const bot = bots(store).get(botId)
  return bot && !bot.paused ? seenPlace(store, botId, placeId) : undefined
}

/** Begins the bot's message, or changes the reply in it. Answers false when nobody hears the bot any more. */
export function tell(change: Change, speech: Speech, edit: (reply: BotReply) => Partial<BotReply>): boolean {
  const { store, now, publish } = change
  const { botId, placeId, messageId, replyTo, personId } = speech
  const stored = messagesIn(store, placeId).get(messageId)
  // A reply that was taken away is over, also when it comes back.
  const place = stored?.removed ? undefined : placeOf(store, speech)
  const known = stored?.message.data as BotReply | undefined // only this file writes it
  const reply: BotReply = known ?? { status: 'streaming', parts: [], for: nameOf(store, personId), for_id: personId }
  const data: BotReply = place
    ? { ...reply, ...edit(reply), beat: Date.now() }
    : { ...reply, parts: reply.parts.map(breakOff), status: 'done' }
  const text = data.parts.flatMap(part => (part.type === 'text' ? part.text : [])).join('\n\n')
  if (stored) {
    const message = { ...stored.message, text, data }
    const isNews = isUnfinished(stored.message) && !isUnfinished(message)
    messagesIn(store, placeId).put(messageId, { ...stored, message, finishedAt: isNews ? now : stored.finishedAt })
    if (!stored.removed) publish(messages, 'edited', message)
    if (place && isNews) tellUnread(change, place, message)
  } else if (place) {
    typings(store).remove(`${placeId} ${botId}`)
    publish(presence, 'typingChanged', { scopeId: placeId, userId: botId, typing: false })
    say(change, place, botId, { id: messageId, kind: 'bot', text, replyTo, data })
  }
  return place !== undefined
}

function breakOff(part: ReplyPart): ReplyPart {
  if (part.type === 'step' && part.status === 'running') return { ...part, status: 'stopped' }
  return part.type === 'approval' && part.status === 'pending' ? { ...part, status: 'declined' } : part
}
