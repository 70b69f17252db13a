import { trigger } from '#modules/trigger/contract.ts'
import { makerLeftReason, type Repeat, type Source, type Trigger, type TriggerKind } from '#modules/trigger/data.ts'
import { fire, planNextRun } from '../actors/triggers.ts'
import { nextRun } from '../places/next-run.ts'
import { checkScope } from '../places/scopes.ts'
import { firings, moveTrigger, removeTrigger, triggers } from '../places/triggers.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'

const REPEATS: ReadonlySet<TriggerKind> = new Set(['schedule', 'reminder'])
const FOLLOWS: ReadonlySet<TriggerKind> = new Set(['pullRequest', 'channel', 'reminder'])
/** The digest of a webhook's token, by SHA-384 or SHA-512. */
const DIGEST = /^(?:[\da-f]{96}|[\da-f]{128})$/i

export const triggerModule = defineHandlers(trigger, {
  create({ proposed, ...fields }, context) {
    const { userId, refuse } = context
    checkScope(context, fields.placeId, 'write')
    if (fields.kind === 'schedule' && !fields.name) throw refuse('NEEDS_NAME')
    checkFields(context, fields)
    const state = proposed ? 'proposed' : 'on'
    return planNextRun(context, triggers.make(context, { ...fields, state, madeBy: userId, failures: 0 }, 'created'))
  },

  change({ id, ...fields }, context) {
    const known = triggers.get({ id }, context)
    if (known.kind === 'pullRequest' || known.kind === 'channel') throw context.refuse('NOTHING_TO_CHANGE')
    checkFields(context, { ...known, ...fields })
    return planNextRun(context, triggers.change(context, known, fields))
  },

  turnOn(on, context) {
    const known = movable(on, context)
    const takesOver = known.state === 'proposed' || known.reason === makerLeftReason
    return planNextRun(context, moveTrigger(context, known, 'on', takesOver ? { madeBy: context.userId } : {}))
  },

  pause: (on, context) => planNextRun(context, moveTrigger(context, movable(on, context), 'paused')),

  stop({ reason, ...on }, context) {
    const stopped = { reason, stoppedBy: context.userId }
    return planNextRun(context, moveTrigger(context, movable(on, context), 'stopped', stopped))
  },

  end: ({ reason, ...on }, context) =>
    planNextRun(context, moveTrigger(context, movable(on, context), 'ended', { reason })),

  remove: (on, context) => removeTrigger(context, triggers.get(on, context), context.userId),

  fire: ({ id, ...cause }, context) =>
    fire(context, triggers.get({ id }, context), { ...cause, firedBy: context.userId }),

  get: triggers.get,
  listForPlace: triggers.list,
  listFirings: firings.list,
})

type Checked = {
  readonly kind: TriggerKind
  readonly repeat?: Repeat | undefined
  readonly source?: Source | undefined
}

function checkFields(
  { refuse }: Caller<'BAD_REPEAT' | 'NEEDS_SOURCE' | 'BAD_SOURCE'>,
  { kind, repeat, source }: Checked,
) {
  if (REPEATS.has(kind) && !(repeat && nextRun(repeat, new Date()))) throw refuse('BAD_REPEAT')
  if (FOLLOWS.has(kind) && !source) throw refuse('NEEDS_SOURCE')
  if (kind === 'webhook' && !(source?.kind === 'webhook' && DIGEST.test(source.key))) throw refuse('BAD_SOURCE')
}

function movable(on: { readonly id: string }, context: AnyCaller & Caller<'NOT_FOUND' | 'MOVE_NOT_ALLOWED'>): Trigger {
  const known = triggers.get(on, context)
  checkMove(context, trigger.states, known.state)
  return known
}
