import { channel as channelContract } from '#modules/channel/contract.ts'
import { directChat as directChatContract } from '#modules/direct-chat/contract.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { message as contract } from '#modules/message/contract.ts'
import type { Message } from '#modules/message/data.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { accounts, shownName } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { openMention } from './inbox-mentions.ts'
import { tellNews } from './marks.ts'
import { channels, directChats, parentOf, peopleIn, threads, type Place } from './places.ts'
import { noteSeen, statusOf } from './presence.ts'

export type StoredMessage = {
  readonly message: Message
  /** The people whom the text names. */
  readonly mentions: readonly string[]
  /** When a bot had written it. */
  readonly finishedAt?: string | undefined
  /** Taken away. Until then whoever did it can bring it back. */
  readonly removed?: {
    readonly by: string
    readonly until: string
    readonly unlisted: readonly string[]
    /** The message in which the place tells of it. */
    readonly line?: string | undefined
    /** What its thread was called. */
    readonly title?: string | undefined
  }
}

/** What was said in a place, oldest first. */
export const messagesIn = (store: Store, placeId: string) => store.table<StoredMessage>(`messages ${placeId}`)
/** Where each message was said. */
export const messagePlaces = (store: Store) => store.table<string>('messagePlaces')

/** The messages in which each uploaded file stands. */
export const messagesWith = (store: Store) => store.table<readonly string[]>('messagesWith')
/** The file of `<key>/<name>`. */
export const uploadOf = (key: string) => key.split('/', 1)[0] ?? ''

type Said = Partial<Message> & Pick<Message, 'kind' | 'text'>

/** Keeps what somebody said, and tells everybody who sees the place. */
export function say(change: Change, place: Place, userId: string, said: Said): Message {
  const { store, now, newId, publish } = change
  const account = accounts(store).get(userId)
  const message: Message = {
    id: newId(),
    placeId: place.id,
    author: { kind: account?.kind ?? 'person', id: userId },
    authorName: account ? shownName(account) : '',
    at: now,
    attachments: [],
    reactions: [],
    ...said,
  }
  const people = peopleIn(store, place)
  const mentions = mentioned(change, place, message.text)
  messagesIn(store, place.id).put(message.id, { message, mentions })
  messagePlaces(store).put(message.id, place.id)
  for (const { key } of message.attachments) {
    const known = messagesWith(store).get(uploadOf(key)) ?? []
    messagesWith(store).put(uploadOf(key), [...known, message.id])
  }
  publish(contract, 'sent', message)
  recordActivity(change, place, message.at)
  noteSeen(change, userId)
  for (const reader of mentions) if (reader !== userId) openMention(change, reader, message, parentOf(place))
  for (const reader of people) if (reader !== userId) tellNews(change, reader, place)
  return message
}

/** The newest message or call moves its chat up, counts in its thread, and brings both back from the archive. */
export function recordActivity({ store, publish, now }: Change, place: Place, at: string) {
  if ('chat' in place) {
    const chat = { ...place.chat, archived: false, lastActivityAt: at, updatedAt: now }
    directChats(store).put(chat.id, chat)
    publish(directChatContract, 'changed', chat)
    return
  }
  const { channel, thread } = place
  if (!thread) return channels(store, channel.serverId).put(channel.id, { ...channel, lastAt: at })
  const grown = { ...thread, archived: false, count: countIn(store, place.id), lastAt: at, updatedAt: now }
  threads(store, channel.serverId).put(thread.id, grown)
  publish(channelContract, 'threadChanged', grown)
}

/** How much people and bots said there. */
const countIn = (store: Store, placeId: string) =>
  [...messagesIn(store, placeId).values()].filter(
    ({ message: { kind }, removed }) => !removed && (kind === 'text' || kind === 'bot'),
  ).length

/** After a message was taken away, or brought back. */
export function recount({ store, publish, now }: Change, place: Place) {
  const thread = 'channel' in place && threads(store, place.channel.serverId).get(place.thread?.id ?? '')
  if (!thread) return
  const counted = { ...thread, count: countIn(store, place.id), updatedAt: now }
  threads(store, thread.serverId).put(thread.id, counted)
  publish(channelContract, 'threadChanged', counted)
}

/** Whom a text names. `@here` names who is online when it is said, so an edit keeps whom it named `before`. */
export function mentioned(change: Change, place: Place, text: string, before?: readonly string[]): string[] {
  if (!text.includes('@')) return []
  const { store } = change
  const scopeId = 'chat' in place ? place.id : `server:${place.channel.serverId}`
  // Who types "@Tom Baker" gets a chip of another Tom at the blank, but means what can be read.
  const said = `${text}\n${withNames(text)}`
  const isToAll = mentionsName('here', text)
  const isHere = (id: string) => before?.includes(id) ?? statusOf(change, scopeId, id).online
  return peopleIn(store, place).filter(id => {
    const account = accounts(store).get(id)
    if (!account) return false
    return mentionsName(account.name, said) || mentionsName(shownName(account), said) || (isToAll && isHere(id))
  })
}

/** A text with the names that people see in it, and not where they lead. */
export const withNames = (text: string): string => text.replaceAll(/\[([@#][^[\]]*)\]\(\w+:[^()\s]*\)/g, '$1')

/** Whether a bot still works on its answer, and waits for nobody meanwhile: there is nothing to read yet. */
export function isUnfinished({ data }: Message): boolean {
  const { status, parts = [] } = (data ?? {}) as Partial<BotReply>
  return status === 'streaming' && !parts.some(part => part.type === 'approval' && part.status === 'pending')
}

/** When there was something to read: a bot's message stands where it was begun. */
export const saidAt = ({ message, finishedAt }: StoredMessage): string => finishedAt ?? message.at

/** The newest message that wasn't taken away. */
export const newestIn = (store: Store, placeId: string): Message | undefined =>
  [...messagesIn(store, placeId).values()].findLast(({ removed }) => !removed)?.message
