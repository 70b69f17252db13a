import { backgroundMessage } from '#modules/background-message/contract.ts'
import { backgroundMessages, releaseMessages } from '../places/background-messages.ts'
import { mayInScope, type Right } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { olderRows } from '../server/paging.ts'

export const backgroundMessageModule = defineHandlers(backgroundMessage, {
  // Sessions run in here and don't call. Whoever does is a person or a bot.
  send(_, { refuse }) {
    throw refuse('NOT_A_SESSION')
  },

  release({ placeId, to }, context) {
    check(context, placeId, 'write')
    return releaseMessages(context, placeId, to)
  },

  erase: backgroundMessages.remove,
  get: backgroundMessages.get,

  listForPlace({ placeId, ...part }, context) {
    check(context, placeId)
    const all = [...backgroundMessages.rows(context.store).values()]
    const there = all.filter(({ fromPlace, toPlace }) => fromPlace === placeId || toPlace === placeId)
    return olderRows(there.reverse(), part)
  },
})

function check({ store, userId }: Caller<never>, placeId: string, right: Right = 'read') {
  if (!mayInScope(store, userId, placeId, right)) throw notAllowed()
}
