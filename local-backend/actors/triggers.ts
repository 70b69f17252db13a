import { makerLeftReason, type Firing, type Trigger } from '#modules/trigger/data.ts'
import { nextRun } from '../places/next-run.ts'
import { seesScope } from '../places/scopes.ts'
import { firings, isArchived, moveTrigger, triggers } from '../places/triggers.ts'
import { startThread } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { shortLine } from '../server/fields.ts'
import { definePlay } from './plays.ts'
import { work } from './thread-work.ts'

type Run = { readonly triggerId: string; readonly at: string; readonly afterMs: number }

const schedule = definePlay('trigger', ({ triggerId, at, afterMs }: Run) => [
  {
    afterMs,
    run(change) {
      const known = triggers.rows(change.store).get(triggerId)
      if (known?.state !== 'on' || known.nextAt !== at) return
      fire(change, known, { cause: `${triggerId}:${at}`, firedBy: known.madeBy })
      // It was paused if its maker has left.
      planNextRun(change, triggers.rows(change.store).get(triggerId) ?? known)
    },
  },
])

/** Notes when a trigger runs next, and lets it. One that has run for the last time ends. */
export function planNextRun(change: Change, known: Trigger): Trigger {
  const now = new Date()
  const next = known.state === 'on' && known.repeat ? nextRun(known.repeat, now) : undefined
  const nextAt = next?.toISOString()
  if (next)
    schedule.begin(change, known.id, {
      triggerId: known.id,
      at: next.toISOString(),
      afterMs: Number(next) - Number(now),
    })
  else schedule.end(change, known.id)
  const planned = triggers.change(change, known, { nextAt }, 'changed')
  return known.state === 'on' && known.repeat && !next ? moveTrigger(change, planned, 'ended') : planned
}

type Cause = { readonly cause: string; readonly note?: string | undefined; readonly firedBy: string }

/** Starts the work of a trigger, once for each cause. */
export function fire(change: Change, known: Trigger, { cause, note, firedBy }: Cause): Firing {
  const { store } = change
  const { id: triggerId, placeId, kind, name, what, madeBy: actedFor, state, target } = known
  const before = [...firings.rows(store).values()].find(past => past.triggerId === triggerId && past.cause === cause)
  if (before) return before

  const hasLeft = !seesScope(store, actedFor, placeId)
  const firing = { triggerId, placeId, kind, name, what, note, cause, actedFor, firedBy }
  const to = target ?? { kind: 'coordinator', id: placeId }
  const rests = state === 'on' ? isArchived(store, placeId) && 'The project is archived.' : 'It isn’t on.'
  if (rests) return firings.make(change, { ...firing, to, outcome: 'skipped', why: rests }, 'fired')
  if (hasLeft) {
    moveTrigger(change, known, 'paused', { reason: makerLeftReason })
    return firings.make(change, { ...firing, to, outcome: 'failed', why: `${makerLeftReason}.` }, 'fired')
  }
  if (target) return firings.make(change, { ...firing, to: target, outcome: 'ran' }, 'fired')
  const thread = startThread(change, {
    projectId: placeId,
    title: name ?? shortLine(what, 200),
    brief: note ? `${what}\n\n${note}` : what,
    requestedBy: actedFor,
  })
  work(change, thread.id, 'task')
  return firings.make(change, { ...firing, to: { kind: 'thread', id: thread.id }, outcome: 'ran' }, 'fired')
}
