import { capability } from '#modules/capability/contract.ts'
import type { Grant } from '#modules/capability/data.ts'
import { member as memberContract } from '#modules/member/contract.ts'
import { canHold, holds, isRelation, mayGrant } from '../places/capabilities.ts'
import { changingRights } from '../places/changing-rights.ts'
import { changeMember, members } from '../places/members.ts'
import { bots } from '../places/places.ts'
import { grantKey, grants, idOf, mayIn, presetOf, seatsGiven } from '../places/rights.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { walletOf } from '../places/wallets.ts'
import { notAllowed, Refusal } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

export const capabilityModule = defineHandlers(capability, {
  grant({ context: terms, ...tuple }, context) {
    const { store, userId, now, refuse, emit } = context
    if (!isRelation(tuple)) throw refuse('UNKNOWN_RELATION')
    if (!canHold(tuple, tuple.subject)) throw refuse('INVALID_SUBJECT')
    if (!mayGrant(store, userId, tuple, tuple.subject)) throw notAllowed()
    const table = grants(store, tuple.scopeId)
    const known = table.get(grantKey(tuple))
    const grant = { ...tuple, grantedBy: userId, grantedAt: now, ...known, context: terms ?? undefined }
    if (tuple.relation === 'seat' && !known) checkFreeSeat(store, tuple.scopeId)
    changingRights(context, idOf(tuple.scopeId), () => table.put(grantKey(tuple), grant))
    emit('granted', grant)
    if (tuple.relation === 'seat') answerSeatRequest(context, tuple)
    return grant
  },

  revoke(wanted, context) {
    const { store, userId, now, emit } = context
    if (!mayGrant(store, userId, wanted, wanted.subject)) throw notAllowed()
    const gone = grantsOf(context, wanted)
    takeBack(context, wanted.scopeId, gone)
    const revoked = { ...wanted, removed: gone.length, revokedBy: userId, revokedAt: now }
    if (gone.length > 0) emit('revoked', revoked)
    return revoked
  },

  revokeBatch({ scopeId, objects = [], subject }, context) {
    const { store, userId, now, refuse, emit } = context
    if (objects.length === 0 && !subject) throw refuse('EMPTY_FILTER')
    checkScope(context, scopeId)
    const gone = grantsOf(context, { scopeId, subject }).filter(
      ({ object }) => objects.length === 0 || objects.includes(object),
    )
    if (!gone.every(grant => mayGrant(store, userId, grant, grant.subject))) throw notAllowed()
    takeBack(context, scopeId, gone)
    const revoked = { scopeId, objects, subject, removed: gone.length, revokedBy: userId, revokedAt: now }
    if (gone.length > 0) emit('batchRevoked', revoked)
    return revoked
  },

  check({ scopeId, actorId, object, relation }, context) {
    checkScope(context, scopeId)
    if (!isRelation({ object, relation })) throw context.refuse('UNKNOWN_RELATION')
    return { allowed: holds(context.store, actorId, { scopeId, object, relation }), actorId, object, relation }
  },

  checkMany({ scopeId, actorId, object, relations }, context) {
    checkScope(context, scopeId)
    if (!relations.every(relation => isRelation({ object, relation }))) throw context.refuse('UNKNOWN_RELATION')
    const allowed = relations.filter(relation => holds(context.store, actorId, { scopeId, object, relation }))
    return { actorId, object, allowed }
  },

  list(wanted, context) {
    const { store, userId } = context
    checkScope(context, wanted.scopeId)
    // The people let into a private channel are told only to those who see it.
    const isSeen = ({ object }: Grant) => !object.startsWith('channel:') || seesScope(store, userId, object)
    return [...grantsOf(context, wanted), ...askersOf(context, wanted)].filter(isSeen)
  },

  applyPreset({ scopeId, object, preset, previousPreset }, context) {
    const { store, userId, now, emit } = context
    const serverId = scopeId.replace('server:', '')
    if (object !== scopeId || !mayIn(store, serverId, userId, 'can_set_visibility')) throw notAllowed()
    const table = grants(store, scopeId)
    const next = new Map(presetOf(preset, object).map(tuple => [grantKey(tuple), tuple]))
    const before = previousPreset ? presetOf(previousPreset, object).map(grantKey) : []
    const gone = before.filter(key => !next.has(key) && table.get(key))
    for (const key of gone) table.remove(key)
    const fresh = [...next].filter(([key]) => !table.get(key))
    for (const [key, tuple] of fresh) table.put(key, { ...tuple, scopeId, grantedBy: userId, grantedAt: now })
    const counts = { granted: fresh.length, revoked: gone.length }
    const applied = { scopeId, object, preset, previousPreset, ...counts, appliedBy: userId, appliedAt: now }
    if (fresh.length + gone.length > 0) emit('presetApplied', applied)
    return applied
  },

  spendLimit({ scopeId, actorId, object }, context) {
    checkScope(context, scopeId)
    const tuple = { scopeId, object, relation: 'can_spend_server_credits' }
    const allowed = holds(context.store, actorId, tuple)
    const own = grants(context.store, scopeId).get(grantKey({ ...tuple, subject: `user:${actorId}` }))
    const monthlyLimitMicros = own?.context?.monthlyLimitMicros
    return { allowed, unlimited: allowed && monthlyLimitMicros === undefined, monthlyLimitMicros }
  },
})

function answerSeatRequest(context: Caller<never>, { scopeId, subject }: Pick<Grant, 'scopeId' | 'subject'>) {
  const asking = members(context.store, idOf(scopeId)).get(subject.replace('user:', ''))
  if (!asking?.seatAsked) return
  const answer = { seatAsked: undefined, seatAnswer: { ok: true, at: context.now } }
  context.publish(memberContract, 'roleChanged', changeMember(context, asking, answer))
}

function checkFreeSeat(store: Store, scopeId: string) {
  const { seats: paid = Infinity } = walletOf(store, scopeId)
  if (seatsGiven(store, scopeId) >= paid)
    throw new Refusal(409, 'REFUSED', 'Every paid seat is given by now. Try again.')
}

function takeBack(context: Caller<never>, scopeId: string, gone: readonly Grant[]) {
  changingRights(context, idOf(scopeId), () => {
    for (const grant of gone) grants(context.store, scopeId).remove(grantKey(grant))
  })
}

type Wanted = {
  readonly scopeId: string
  readonly object?: string | undefined
  readonly relation?: string | undefined
  readonly subject?: string | undefined
}

const grantsOf = ({ store }: Caller<never>, { scopeId, object, relation, subject }: Wanted) =>
  [...grants(store, scopeId).values()].filter(
    grant =>
      (!object || grant.object === object) &&
      (!relation || grant.relation === relation) &&
      (!subject || grant.subject === subject),
  )

/** People who may ask a bot because its server lets them ask all of its bots. Nobody granted it for this one. */
function askersOf({ store }: Caller<never>, { scopeId, object = '', relation, subject: wanted }: Wanted): Grant[] {
  const bot = relation === 'can_ask' ? bots(store).get(idOf(object)) : undefined
  if (!bot) return []
  return [...members(store, idOf(scopeId)).values()].flatMap(({ serverId, memberId, kind, joinedAt: grantedAt }) => {
    const tuple = { object, relation: 'can_ask', subject: `user:${memberId}` }
    const isOther = kind === 'person' && memberId !== bot.makerId && (!wanted || wanted === tuple.subject)
    const isGranted = grants(store, scopeId).get(grantKey(tuple)) !== undefined
    const mayAsk = isOther && !isGranted && mayIn(store, serverId, memberId, 'can_ask_bots')
    return mayAsk ? { ...tuple, scopeId, grantedBy: bot.makerId, grantedAt } : []
  })
}
