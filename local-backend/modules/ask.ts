import { ask } from '#modules/ask/contract.ts'
import type { Ask } from '#modules/ask/data.ts'
import { accounts } from '../people/accounts.ts'
import { asks, closeAsk, putAsk } from '../places/asks.ts'
import { settleItem } from '../places/inbox.ts'
import { checkScope } from '../places/scopes.ts'
import { defineHandlers } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'
import { olderRows } from '../server/paging.ts'
import type { Store } from '../server/store.ts'

export const askModule = defineHandlers(ask, {
  ask({ background, ...wanted }, context) {
    const { refuse, emit } = context
    checkScope(context, wanted.placeId, 'write')
    if (!wanted.key && wanted.options.every(({ step }) => step)) throw refuse('NO_WAY_TO_CLOSE')
    const { id: askId, placeId, askedBy, request } = putAsk(context, wanted)
    if (background) emit('noted', { askId, placeId, askedBy, request })
    return asks.get({ id: askId }, context)
  },

  answer({ id, value, values = value === undefined ? [] : [value], words }, context) {
    const { store, userId, now, refuse } = context
    const known = asks.get({ id }, context)
    if (known.state === 'answered') return known
    checkMove(context, ask.states, known.state)
    if (known.askedBy.id === userId) throw refuse('OWN_ASK')
    if (known.personOnly && accounts(store).get(userId)?.kind === 'bot') throw refuse('ONLY_A_PERSON')
    if (values.length === 0) throw refuse('NO_ANSWER')
    if (values.length > 1 && !known.multiple && !known.setup) throw refuse('NOT_MULTIPLE')
    const isOffered = (wanted: string) =>
      known.options.some(option => option.value === wanted && !(option.step && values.length > 1))
    if (!values.every(isOffered)) throw refuse('NOT_AN_OPTION')
    return closeAsk(context, known, { answer: { by: userId, values, words, at: now } }, 'answered')
  },

  withdraw({ id, outcome, chose }, context) {
    const { userId, now } = context
    const known = asks.get({ id }, context)
    checkMove(context, ask.states, known.state)
    const closedBy = chose === undefined ? undefined : { by: userId, values: [chose], at: now }
    return closeAsk(context, known, { outcome, closedBy }, 'withdrawn')
  },

  erase({ id }, context) {
    const askedOf = asks.rows(context.store).get(id)?.askedOf
    if (askedOf) settleItem(context, { userId: askedOf, key: `ask:${id}`, at: context.now })
    return asks.remove({ id }, context)
  },

  get: asks.get,

  listForPlace({ placeId, closed, ...part }, context) {
    checkScope(context, placeId)
    const there = byAge(context.store).filter(known => known.placeId === placeId || known.alsoIn === placeId)
    return closed ? olderRows(there.reverse(), part) : there.filter(({ state }) => state === 'waiting')
  },

  listForPerson: (_, { store, userId }) =>
    byAge(store).filter(({ askedOf, state }) => askedOf === userId && state === 'waiting'),
})

const byAge = (store: Store): Ask[] =>
  [...asks.rows(store).values()].sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1))
