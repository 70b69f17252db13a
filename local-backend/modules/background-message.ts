import { backgroundMessage } from '#modules/background-message/contract.ts'
import { backgroundMessages, releaseMessages } from '../places/background-messages.ts'
import { checkScope } from '../places/scopes.ts'
import { defineHandlers } from '../server/handlers.ts'
import { olderRows } from '../server/paging.ts'

export const backgroundMessageModule = defineHandlers(backgroundMessage, {
  // Sessions run in here and don't call. Whoever does is a person or a bot.
  send(_, { refuse }) {
    throw refuse('NOT_A_SESSION')
  },

  release({ placeId, to }, context) {
    checkScope(context, placeId, 'write')
    return releaseMessages(context, placeId, to)
  },

  erase: backgroundMessages.remove,
  get: backgroundMessages.get,

  listForPlace({ placeId, ...part }, context) {
    checkScope(context, placeId)
    const all = [...backgroundMessages.rows(context.store).values()]
    const there = all.filter(({ fromPlace, toPlace }) => fromPlace === placeId || toPlace === placeId)
    return olderRows(there.reverse(), part)
  },
})
