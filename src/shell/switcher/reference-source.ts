import type { ContextType } from 'react'
import { searchFold } from '#kit/behaviours/fold-text.ts'
import type { Card } from '#modules/card/data.ts'
import type { ReferenceContext } from '#src/conversation/text/reference-context.ts'
import type { Reference } from '#src/conversation/text/reference.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'

type ReferenceInput = {
  readonly server: Pick<ServerView, '_id' | 'channels' | 'members'>
  /** Those of the server's projects. */
  readonly cards: readonly Pick<Card, 'id' | 'title' | 'projectId'>[]
  readonly bots: readonly Pick<ChatNativeBot, 'id' | 'name' | 'teammate'>[]
  readonly onOpenChannel: (serverId: string, channelId: string) => void
}

const MAX_FOUND = 8
const MAX_CHANNELS = 5

/** Finds, names and opens what messages in a server point to. */
export function referenceSource({
  server,
  cards,
  bots,
  onOpenChannel,
}: ReferenceInput): Required<ContextType<typeof ReferenceContext>> {
  const { members, channels } = server
  const channelOf = (id: string) => channels.find(({ _id }) => _id === id)
  return {
    search(query, sigil) {
      const wanted = searchFold(query)
      if (sigil === '@') {
        const people = members.map(person => ({ kind: 'person' as const, id: person.id, label: shownName(person) }))
        const others = bots.filter(({ teammate }) => !teammate)
        const named = [...people, ...others.map(({ id, name }) => ({ kind: 'bot' as const, id, label: name }))]
        return named.filter(({ label }) => searchFold(label).startsWith(wanted)).slice(0, MAX_FOUND)
      }
      const places = channels
        .filter(({ type, name }) => type !== 'voice' && searchFold(name).includes(wanted))
        .slice(0, MAX_CHANNELS)
        .map(({ _id: id, name, bot_project }): Reference => {
          return { kind: bot_project ? 'project' : 'channel', id, label: name }
        })
      const found = cards
        .filter(({ title }) => searchFold(title).includes(wanted))
        .map(({ id, title }): Reference => ({ kind: 'card', id, label: title }))
      return [...places, ...found].slice(0, MAX_FOUND)
    },
    resolve({ kind, id }) {
      const person = kind === 'person' && members.find(member => member.id === id)
      if (person) return { label: shownName(person), member: memberLook(person) }
      const bot = kind === 'bot' && bots.find(known => known.id === id)
      if (bot) return { label: bot.name, member: { name: bot.name, bot: true, seed: bot.id } }
      const card = kind === 'card' && cards.find(known => known.id === id)
      if (card) return { label: card.title }
      const channel = (kind === 'channel' || kind === 'project') && channelOf(id)
      return channel ? { label: channel.name, mark: channel.mark } : undefined
    },
    open({ kind, id }) {
      const place = kind === 'card' ? cards.find(card => card.id === id)?.projectId : id
      if (place !== undefined && channelOf(place)) onOpenChannel(server._id, place)
    },
  }
}
