import { directChat } from '#modules/direct-chat/contract.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { accounts } from '../people/accounts.ts'
import { botsIn, enterPlace } from '../places/bots.ts'
import { endVoices } from '../places/changing-rights.ts'
import { beginChat, changeChat, chatOf } from '../places/direct-chats.ts'
import { markRead } from '../places/marks.ts'
import { directChats } from '../places/places.ts'
import { tellStatus } from '../places/presence.ts'
import { canReach } from '../places/reach.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { placeFor } from './place-access.ts'

export const directChatModule = defineHandlers(directChat, {
  open({ members: others }, context) {
    const { store, userId, refuse } = context
    const ids = [...new Set([userId, ...others.map(({ id }) => id)])]
    const known = chatOf(store, ids)
    if (known) return known
    if (!ids.every(id => canReach(store, userId, id))) throw refuse('NOT_ALLOWED')
    return beginChat(context, ids)
  },

  get: ({ id }, context) => chatFor(context, id),

  addMember: ({ id, personId }, context) => add(context, id, personId, 'person'),
  addBot: ({ id, botId }, context) => add(context, id, botId, 'bot'),

  removeMember({ id, memberId }, context) {
    const { store, refuse, emit, revoke } = context
    // A blocked person may still leave, but takes nobody else out.
    const chat = memberId === context.userId ? seenChat(context, id) : chatFor(context, id)
    if (!chat.members.some(({ id: other }) => other === memberId)) return chat
    // Nobody steers a bot in a chat that they aren't in any more.
    const isGone = (other: string) => other === memberId || accounts(store).get(other)?.madeBy === memberId
    const members = chat.members.filter(({ id: other }) => !isGone(other))
    if (!members.some(({ kind }) => kind === 'person')) throw refuse('LAST_PERSON')
    const changed = changeChat(context, chat, { members })
    for (const { id: other } of chat.members) if (isGone(other)) emit('left', { chatId: id, memberId: other })
    const topics = [`direct-chats:${id}`, `places:dm:${id}:messages`, `places:dm:${id}:pins`]
    for (const topic of topics) revoke(memberId, topic)
    endVoices(context, chat.placeId)
    return changed
  },

  rename: ({ id, name }, context) => changeChat(context, chatFor(context, id), { name: name ?? undefined }),
  setMark: ({ id, mark }, context) => changeChat(context, chatFor(context, id), { mark: mark ?? undefined }),

  archive({ id, archived }, context) {
    const chat = seenChat(context, id)
    return chat.archived === archived ? chat : changeChat(context, chat, { archived })
  },

  recordActivity({ id, at }, context) {
    const chat = chatFor(context, id)
    return chat.lastActivityAt && chat.lastActivityAt >= at ? chat : changeChat(context, chat, { lastActivityAt: at })
  },

  mine(paging, { store, userId, refuse }) {
    const page = pageOf(
      {
        list: `directChats ${userId}`,
        rows: [...directChats(store).values()].filter(chat => chat.members.some(({ id }) => id === userId)),
        keyOf: chat => `${chat.lastActivityAt ?? chat.createdAt} ${chat.id}`,
        newestFirst: true,
      },
      paging,
    )
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },
})

function seenChat({ store, userId, refuse }: Caller, id: string): DirectChat {
  const chat = directChats(store).get(id)
  if (!chat?.members.some(member => member.id === userId)) throw refuse('NOT_FOUND')
  return chat
}

/** A chat that the caller may do with what the command does. */
function chatFor(context: AnyCaller & Caller, id: string): DirectChat {
  const chat = seenChat(context, id)
  placeFor(context, chat.placeId)
  return chat
}

function add(
  context: AnyCaller & Caller<'NOT_FOUND' | 'NOT_ALLOWED'>,
  chatId: string,
  id: string,
  kind: 'person' | 'bot',
): DirectChat {
  const { store, userId, now, refuse, publish } = context
  const chat = chatFor(context, chatId)
  if (chat.members.some(member => member.id === id)) return chat
  if (accounts(store).get(id)?.kind !== kind || !canReach(store, userId, id)) throw refuse('NOT_ALLOWED')
  const bots = botsIn(store, chat.placeId)
  const changed = changeChat(context, chat, { members: [...chat.members, { id, kind }] })
  publish(directChat, 'joined', { chatId, memberId: id })
  tellStatus(context, id)
  // What was said before isn't news.
  markRead(context, id, { id: chat.placeId, chat: changed }, now)
  // Those of a chat of two were none of its members.
  for (const bot of bots) enterPlace(context, bot.id, chat.placeId)
  return seenChat(context, chatId)
}
