import { botChat } from '#modules/bot-chat/contract.ts'
import { accounts } from '../people/accounts.ts'
import { botChatMessages, botChats, endBotChat, sayInBotChat, startBotChat, stopBotChat } from '../places/bot-chats.ts'
import { messagesIn } from '../places/messages.ts'
import { bots } from '../places/places.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'
import { olderRows } from '../server/paging.ts'

export const botChatModule = defineHandlers(botChat, {
  start({ others, why, origin }, context) {
    const { store, userId, refuse } = context
    if (!bots(store).get(userId)) throw notAllowed()
    const list = [...new Set([userId, ...others])]
    if (list.length < 2) throw refuse('TOO_FEW')
    if (!list.every(id => bots(store).get(id))) throw refuse('CANT_REACH')
    const isThere =
      origin.kind === 'routine' ||
      (seesScope(store, userId, origin.place) && messagesIn(store, origin.place).get(origin.messageId))
    if (!isThere) throw refuse('ORIGIN_NOT_FOUND')
    return startBotChat(context, { bots: list, why, origin })
  },

  end({ id, answer }, context) {
    const known = botChats.get({ id }, context)
    if (known.startedBy !== context.userId) throw context.refuse('NOT_STARTER')
    checkMove(context, botChat.states, known.state)
    return endBotChat(context, known, context.userId, answer)
  },

  stop({ id }, context) {
    const known = botChats.get({ id }, context)
    checkMove(context, botChat.states, known.state)
    return stopBotChat(context, known, context.userId)
  },

  say({ id, text, clientKey }, context) {
    const { store, userId: authorId, refuse } = context
    const chat = botChats.get({ id }, context)
    const isBot = accounts(store).get(authorId)?.kind === 'bot'
    const all = [...botChatMessages(store, id).values()]
    const sent = clientKey && all.find(known => known.clientKey === clientKey && known.authorId === authorId)
    if (sent) return { chat, message: sent }
    if (isBot && chat.state !== 'talking') throw refuse('NOT_TALKING')
    return sayInBotChat(context, chat, { authorId, kind: isBot ? 'bot' : 'text', text, clientKey })
  },

  messages({ id, before = Infinity, limit }, context) {
    botChats.get({ id }, context)
    const older = [...botChatMessages(context.store, id).values()].filter(({ n }) => n < before)
    const items = older.slice(-limit)
    return older.length > limit ? { items, next: items[0]?.n } : { items }
  },

  get: botChats.get,

  erase({ id }, context) {
    const gone = botChats.remove({ id }, context)
    const messages = botChatMessages(context.store, id)
    const keys = gone.removed ? Array.from(messages.entries(), ([key]) => key) : []
    for (const key of keys) messages.remove(key)
    return { removed: gone.removed + keys.length }
  },

  listForPlace({ placeId, ...part }, context) {
    checkScope(context, placeId)
    const there = [...botChats.rows(context.store).values()].filter(
      ({ readFrom, origin }) => readFrom === placeId || (origin.kind === 'message' && origin.place === placeId),
    )
    return olderRows(there.reverse(), part)
  },
})
