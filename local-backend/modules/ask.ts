import { ask } from '#modules/ask/contract.ts'
import type { Ask } from '#modules/ask/data.ts'
import { accounts } from '../people/accounts.ts'
import { isBlocked } from '../people/blocks.ts'
import { asks, closeAsk, putAsk } from '../places/asks.ts'
import { serverOf } from '../places/bots.ts'
import { settleItem } from '../places/inbox.ts'
import { mayIn } from '../places/rights.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { workThreads } from '../places/work-threads.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'
import { olderRows } from '../server/paging.ts'
import type { Store } from '../server/store.ts'

export const askModule = defineHandlers(ask, {
  ask({ background, ...wanted }, context) {
    const { refuse, emit } = context
    checkAsking(context, wanted)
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
    checkStep(context, known)
    if (known.personOnly && accounts(store).get(userId)?.kind === 'bot') throw refuse('ONLY_A_PERSON')
    if (values.length === 0) throw refuse('NO_ANSWER')
    if (values.length > 1 && !known.multiple && !known.setup) throw refuse('NOT_MULTIPLE')
    const isOffered = (wanted: string) => known.options.some(option => option.value === wanted && !option.step)
    if (!values.every(isOffered)) throw refuse('NOT_AN_OPTION')
    return closeAsk(context, known, { answer: { by: userId, values, words, at: now } }, 'answered')
  },

  withdraw({ id, outcome, chose }, context) {
    const { userId, now } = context
    const known = asks.get({ id }, context)
    checkStep(context, known)
    checkMove(context, ask.states, known.state)
    const closedBy = chose === undefined ? undefined : { by: userId, values: [chose], at: now }
    return closeAsk(context, known, { outcome, closedBy }, 'withdrawn')
  },

  erase({ id }, context) {
    const gone = asks.remove({ id }, context)
    if (gone.askedOf) settleItem(context, { userId: gone.askedOf, key: `ask:${id}`, at: context.now })
    return gone
  },

  get: asks.get,

  listForPlace({ placeId, closed, ...part }, context) {
    checkScope(context, placeId)
    const there = byAge(context.store).filter(known => known.placeId === placeId || known.alsoIn === placeId)
    return closed ? olderRows(there.reverse(), part) : there.filter(({ state }) => state === 'waiting')
  },

  listForPerson: (_, { store, userId }) =>
    byAge(store)
      .filter(({ askedOf, state }) => askedOf === userId && state === 'waiting')
      .filter(({ placeId, alsoIn = placeId }) => [placeId, alsoIn].some(place => seesScope(store, userId, place))),
})

/** What a bot wants to do is for whom it asks, its maker, and who may answer other people's steps. */
function checkStep({ store, userId }: Caller<never>, { askedBy, askedOf, placeId }: Ask) {
  if (askedBy.kind !== 'bot' || !askedOf) return
  const isTheirs = [askedOf, askedBy.id, accounts(store).get(askedBy.id)?.madeBy].includes(userId)
  if (!isTheirs && !mayIn(store, serverOf(store, placeId) ?? '', userId, 'can_approve_steps')) throw notAllowed()
}

type Asking = Pick<Ask, 'askedBy' | 'placeId' | 'alsoIn' | 'askedOf'>

/** Nobody asks in somebody else's name, nor puts a question before people who have nothing to do with its place. */
function checkAsking(context: Caller<never>, { askedBy, placeId, alsoIn = placeId, askedOf }: Asking) {
  const { store, userId } = context
  for (const place of [placeId, alsoIn]) checkScope(context, place, 'write')
  const thread = workThreads.rows(store).get(askedBy.id)
  if (thread) checkScope(context, thread.projectId, 'write')
  const asker = accounts(store).get(askedBy.id)
  const isOwn = !asker || asker.id === userId || asker.madeBy === userId
  const isNear = !askedOf || [placeId, alsoIn].some(place => seesScope(store, askedOf, place))
  const isHeard = !askedOf || !isBlocked(store, askedOf, userId)
  if (!isOwn || !isNear || !isHeard) throw notAllowed()
}

const byAge = (store: Store): Ask[] =>
  [...asks.rows(store).values()].sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1))
