import { thread } from '#modules/thread/contract.ts'
import type { Thread } from '#modules/thread/data.ts'
import { bringBack, putAside } from '../actors/thread-pauses.ts'
import { beginWork, dropQuestion, pauseWork, workAgain } from '../actors/thread-work.ts'
import { dropAsksOf } from '../places/asks.ts'
import { cards } from '../places/cards.ts'
import { settleItem } from '../places/inbox.ts'
import {
  briefs,
  canWait,
  controlsOf,
  mayDirect,
  moveThread,
  startThread,
  threadRepositories,
  workThreads,
} from '../places/work-threads.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'
import { changeCard } from './card-access.ts'

const MOST_A_DAY = 500
const DAY_MS = 24 * 3_600_000

export const threadModule = defineHandlers(thread, {
  start({ from: cameFrom, role, ...fields }, context) {
    const { store, userId, refuse } = context
    const { projectId } = fields
    // Only the service itself says what kind of session runs a thread.
    if (role || !mayDirect(store, userId, projectId)) throw notAllowed()
    const all = [...workThreads.rows(store).values()].filter(known => known.projectId === projectId)
    if (cameFrom && !all.some(({ id }) => id === cameFrom.threadId)) throw refuse('ORIGIN_NOT_FOUND')
    const today = all.filter(({ createdAt }) => Date.parse(createdAt) > Date.now() - DAY_MS)
    if (today.length >= MOST_A_DAY) throw refuse('DAILY_LIMIT')
    const started = startThread(context, { ...fields, cameFrom, requestedBy: userId })
    beginWork(context, started)
    return started
  },

  rename: workThreads.update(),

  ask: (on, context) => rest(on, context, 'waiting'),
  answer: (on, context) => goOn(on, context),
  markReady: (on, context) => rest(on, context, 'ready'),

  restart(on, context) {
    const known = movable(on, context)
    workAgain(context, known)
    context.emit('restarted', known)
    return known
  },

  takeWork(on, context) {
    const known = workThreads.get(on, context)
    if (known.cameFrom?.kind !== 'side' || known.workStartedAt) return known
    const taken = workThreads.change(context, known, { workStartedAt: context.now }, 'workStarted')
    if (taken.state === 'working') return taken
    workAgain(context, taken)
    return moveThread(context, taken, 'working', { kind: 'person', id: context.userId })
  },

  touch(_, { refuse }) {
    throw refuse('NOT_THE_SESSION')
  },

  setAside({ id, until }, context) {
    const { now, userId, refuse } = context
    const known = workThreads.get({ id }, context)
    if (!canWait(known)) throw refuse('NOT_SET_ASIDE_FROM_HERE')
    if (until <= now) throw refuse('UNTIL_NOT_IN_FUTURE')
    return putAside(context, known, until, userId)
  },

  bringBack: (on, context) => bringBack(context, workThreads.get(on, context), context.userId),

  finish: (on, context) => rest(on, context, 'done'),
  fail: (on, context) => rest(on, context, 'failed'),
  stop: (on, context) => rest(on, context, 'stopped'),
  reopen: (on, context) => goOn(on, context),

  get: workThreads.get,

  view(on, context) {
    const known = workThreads.get(on, context)
    return {
      thread: known,
      can: controlsOf(context, context.userId, known),
      brief: briefs(context.store).get(known.id),
    }
  },

  remove({ id }, context) {
    const known = workThreads.getIfAny({ id }, context)
    if (known && !['done', 'failed', 'stopped'].includes(known.state)) throw context.refuse('NOT_FINISHED')
    const gone = workThreads.remove({ id }, context)
    if (!known) return gone
    const { store, now } = context
    for (const table of [briefs, threadRepositories]) table(store).remove(id)
    for (const card of cards(store, known.projectId).values()) {
      changeCard(context, card, { threadIds: card.threadIds.filter(threadId => threadId !== id) })
    }
    dropAsksOf(context, id)
    settleItem(context, { userId: known.requestedBy, key: `thread:${id}`, at: now })
    return gone
  },

  list: workThreads.list,
})

type On = { readonly id: string }
type Moving = AnyCaller & Caller<'NOT_FOUND' | 'MOVE_NOT_ALLOWED'>

/** The thread, if the command's move starts from where it stands. */
function movable(on: On, context: Moving): Thread {
  const known = workThreads.get(on, context)
  checkMove(context, thread.states, known.state)
  return known
}

function rest(on: On, context: Moving, state: Thread['state']): Thread {
  const known = movable(on, context)
  pauseWork(context, known.id)
  dropQuestion(context, known.id, `the thread is ${state}`)
  return moveThread(context, known, state, { kind: 'person', id: context.userId })
}

function goOn(on: On, context: Moving): Thread {
  const known = movable(on, context)
  dropQuestion(context, known.id, 'the thread went on without it')
  workAgain(context, known)
  return moveThread(context, known, 'working', { kind: 'person', id: context.userId })
}
