import { bot as contract } from '#modules/bot/contract.ts'
import type { Bot, BotDecision, BotTemplate } from '#modules/bot/data.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { member } from '#modules/member/contract.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { tellAcquaintances } from './acquaintances.ts'
import { changeChat } from './direct-chats.ts'
import { leaveServer } from './leaving.ts'
import { addMember, members, shownMember } from './members.ts'
import { bareId, bots, directChats, homes, placeAt, seenPlace } from './places.ts'
import { joinProject, leaveProject } from './projects.ts'
import { seesScope } from './scopes.ts'

/** By the code of their links. */
export const botTemplates = (store: Store) => store.table<BotTemplate>('botTemplates')
/** How the bots of a place decided whether to answer. */
export const botDecisions = (store: Store, placeId: string) => store.table<BotDecision>(`botDecisions ${placeId}`)

/**
 * The bots of a channel and its threads, of a project or a direct chat, or those of a whole server in the places that the
 * viewer sees. Those at home in the server are in each of its channels.
 */
export function botsIn(store: Store, asked: string, viewerId?: string): Bot[] {
  const all = [...bots(store).values()]
  const at = placeAt(store, asked)
  if (at && 'chat' in at) return all.filter(({ id }) => seenPlace(store, id, asked))
  const wanted = at?.channel.id ?? bareId(asked)
  const server = `server:${serverOf(store, wanted)}`
  const isThere = (place: string) =>
    place === server || bareId(place) === wanted || `server:${serverOf(store, place)}` === wanted
  return all.filter(
    ({ id, placeId, alsoIn }) =>
      seesScope(store, id, wanted) &&
      [placeId, ...alsoIn].some(
        place => isThere(place) && [id, viewerId ?? id].every(who => seesScope(store, who, place)),
      ),
  )
}

/** Stores what is other about a bot now, and tells everybody who shares a place with it. */
export function changeBot(change: Change, known: Bot, fields: Partial<Bot>): Bot {
  const changed = { ...known, ...fields, updatedAt: change.now }
  bots(change.store).put(known.id, changed)
  change.publish(contract, 'updated', changed)
  tellAcquaintances(change, known.id)
  return changed
}

/** The server that a place is, or lies in. */
export const serverOf = (store: Store, placeId: string): string | undefined =>
  /^server:(.+)$/s.exec(placeId)?.[1] ?? homes(store).get(bareId(placeId))

const chatAt = (store: Store, placeId: string) => directChats(store).get(placeId.replace(/^dm:/, ''))

/** Makes a bot a member of the place's server or chat. */
export function enterPlace(change: Change, botId: string, placeId: string) {
  const { store, now, publish } = change
  joinProject(change, bareId(placeId), { id: botId, kind: 'bot' })
  const serverId = serverOf(store, placeId)
  if (serverId) {
    const isMember = members(store, serverId).get(botId)
    return isMember || publish(member, 'joined', shownMember(store, addMember(change, serverId, botId), now))
  }
  const chat = chatAt(store, placeId)
  if (!chat || chat.members.length === 2 || chat.members.some(({ id }) => id === botId)) return
  changeChat(change, chat, { members: [...chat.members, { id: botId, kind: 'bot' }] })
  publish(directChat, 'joined', { chatId: chat.id, memberId: botId })
}

/** Takes a bot out of a place's chat, or out of its server when none of the places it keeps is there. */
export function leavePlace(change: Change, botId: string, placeId: string, kept: readonly string[]) {
  const { store, publish } = change
  leaveProject(change, bareId(placeId), botId)
  const serverId = serverOf(store, placeId)
  if (serverId) {
    if (!kept.some(place => serverOf(store, place) === serverId)) leaveServer(change, serverId, botId)
    return
  }
  const chat = chatAt(store, placeId)
  if (!chat?.members.some(({ id }) => id === botId)) return
  changeChat(change, chat, { members: chat.members.filter(({ id }) => id !== botId) })
  publish(directChat, 'left', { chatId: chat.id, memberId: botId })
}
