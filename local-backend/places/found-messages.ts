import type { Hit, MessageHit } from '#modules/search/data.ts'
import { parseSearchQuery, type SearchedKind } from '#modules/search/search-query.ts'
import { toldCoordinator } from '../actors/coordinator.ts'
import { accounts, shownName } from '../people/accounts.ts'
import type { Store } from '../server/store.ts'
import { messagesIn, withNames, type StoredMessage } from './messages.ts'
import { channels, placesOf, seenPlace, type Place } from './places.ts'

export type Search = {
  readonly store: Store
  readonly userId: string
  readonly placeId: string
  readonly text: string
  /** The person's. */
  readonly timeZone?: string | undefined
}
export type Found = { readonly words: readonly string[]; readonly hits: readonly Hit[] }

export const wordsOf = (text: string) => text.toLowerCase().split(/\s+/).filter(Boolean)

export function hasAll(words: readonly string[], text: string): boolean {
  const said = comparable(withNames(text))
  return words.every(word => said.includes(comparable(word)))
}

/** "Zurich" finds "Zürich", "strasse" finds "Straße", and "don't" finds what a phone wrote with another apostrophe. */
const comparable = (text: string) =>
  text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f\u064b-\u065f]/g, '')
    .normalize()
    .replaceAll('’', "'")
    .toUpperCase()

export const serverIn = ({ placeId }: Search) => /^server:(.+)$/s.exec(placeId)?.[1]

export function findMessages(search: Search): Found {
  const { store, userId, placeId } = search
  const query = parseSearchQuery(search.text, search.timeZone)
  const words = wordsOf(query.text)
  const serverId = serverIn(search)
  const seen = seenPlace(store, userId, placeId)
  const places = serverId
    ? [
        ...placesOf(store, userId).filter(place => 'channel' in place && place.channel.serverId === serverId),
        ...archivedPlaces(search, serverId),
      ]
    : [seen ?? []].flat()
  const isIn = (place: Place) =>
    query.in.length === 0 || ('channel' in place && query.in.includes(place.channel.name.toLowerCase()))

  function fits({ message, mentions, removed }: StoredMessage): boolean {
    const { text, author, authorName, at } = message
    const time = Date.parse(at)
    return (
      !removed &&
      (message.kind === 'text' || message.kind === 'bot') &&
      time >= (query.after ?? 0) &&
      time < (query.before ?? Infinity) &&
      hasAll(words, `${text} ${message.attachments.map(({ name }) => name).join(' ')}`) &&
      query.has.every(kind => HAS[kind](message)) &&
      query.from.every(name => isCalled(store, author.id, name) || authorName.toLowerCase() === name) &&
      query.mentions.every(name => mentions.some(id => isCalled(store, id, name)))
    )
  }

  const hits = places
    .filter(isIn)
    .flatMap(place =>
      [...messagesIn(store, place.id).values(), ...toldCoordinator(store, userId, place.id)]
        .filter(fits)
        .map(({ message }) => hitOf(place, message)),
    )
  return { words, hits: hits.sort((a, b) => (a.at < b.at ? 1 : -1)) }
}

/** Archived projects can still be read. */
const archivedPlaces = ({ store, userId }: Search, serverId: string) =>
  [...channels(store, serverId).values()]
    .filter(({ archived }) => archived)
    .flatMap(({ id }) => seenPlace(store, userId, `channel:${id}`) ?? [])

const IMAGE = /\.(?:avif|gif|jpe?g|png|svg|webp)$/i
const HAS: Record<SearchedKind, (message: StoredMessage['message']) => boolean> = {
  file: ({ attachments }) => attachments.length > 0,
  image: ({ attachments }) => attachments.some(({ name }) => IMAGE.test(name)),
  link: ({ text }) => /https?:\/\//i.test(text),
  gif: ({ gif }) => gif !== undefined,
}

function isCalled(store: Store, id: string, name: string): boolean {
  const account = accounts(store).get(id)
  return account !== undefined && [account.name, shownName(account)].some(known => known.toLowerCase() === name)
}

function hitOf(place: Place, { id, text, author, authorName, attachments, at }: StoredMessage['message']): MessageHit {
  const said = { kind: 'message' as const, id, text, author, authorName, at, attachments: attachments.map(f => f.name) }
  if ('chat' in place) return { ...said, placeId: place.id, title: '' }
  const { channel, thread } = place
  const inside = thread && { thread: { id: thread.id, name: thread.name } }
  return { ...said, placeId: `channel:${channel.id}`, title: channel.name, ...inside }
}
