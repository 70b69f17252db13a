import type { Bot, BotDecision, BotTemplate } from '#modules/bot/data.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { member } from '#modules/member/contract.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { leaveServer } from './leaving.ts'
import { addMember, members, shownMember } from './members.ts'
import { directChats, homes } from './places.ts'
import { joinProject, leaveProject } from './projects.ts'

export const bots = (store: Store) => store.table<Bot>('bots')
/** By the code of their links. */
export const botTemplates = (store: Store) => store.table<BotTemplate>('botTemplates')
/** How the bots of a place decided whether to answer. */
export const botDecisions = (store: Store, placeId: string) => store.table<BotDecision>(`botDecisions ${placeId}`)

/** The bots of a channel, project or direct chat, or of a whole server. Who was taken out isn't there any more. */
export const botsIn = (store: Store, wanted: string): Bot[] =>
  [...bots(store).values()].filter(({ id, placeId, alsoIn }) =>
    [placeId, ...alsoIn].some(
      place =>
        isThere(store, id, place) &&
        (bareId(place) === bareId(wanted) || `server:${serverOf(store, place)}` === wanted),
    ),
  )

/** The server that a place is, or lies in. */
export const serverOf = (store: Store, placeId: string): string | undefined =>
  /^server:(.+)$/s.exec(placeId)?.[1] ?? homes(store).get(bareId(placeId))

/** A channel's place by its id alone, as its project's is named: the two are one place. */
export const bareId = (placeId: string) => placeId.replace(/^channel:/, '')
const chatOf = (store: Store, placeId: string) => directChats(store).get(placeId.replace(/^dm:/, ''))

function isThere(store: Store, botId: string, placeId: string): boolean {
  const serverId = serverOf(store, placeId)
  if (serverId) return members(store, serverId).get(botId) !== undefined
  return chatOf(store, placeId)?.members.some(({ id }) => id === botId) ?? false
}

/** Makes a bot a member of the place's server or chat. */
export function enterPlace(change: Change, botId: string, placeId: string) {
  const { store, now, publish } = change
  joinProject(change, bareId(placeId), { id: botId, kind: 'bot' })
  if (isThere(store, botId, placeId)) return
  const serverId = serverOf(store, placeId)
  if (serverId) return publish(member, 'joined', shownMember(store, addMember(change, serverId, botId), now))
  const chat = chatOf(store, placeId)
  if (!chat) return
  changeMembers(change, chat, [...chat.members, { id: botId, kind: 'bot' }])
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
  const chat = chatOf(store, placeId)
  if (!chat) return
  const others = chat.members.filter(({ id }) => id !== botId)
  changeMembers(change, chat, others)
  publish(directChat, 'left', { chatId: chat.id, memberId: botId })
}

function changeMembers({ store, now, publish }: Change, chat: DirectChat, list: DirectChat['members']) {
  const changed = { ...chat, members: list, updatedAt: now }
  directChats(store).put(chat.id, changed)
  publish(directChat, 'changed', changed)
}
