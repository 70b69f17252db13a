import type { OutputOf } from '#core/schema.ts'
import type { OpsServerRow, OpsTenantRow, OpsUserRow } from '#modules/ops/data.ts'
import { accounts, operators, shownName } from '../people/accounts.ts'
import { openSessions } from '../people/sessions.ts'
import { botsIn } from '../places/bots.ts'
import { joinPauses } from '../places/invites.ts'
import { members } from '../places/members.ts'
import { serverOverrides } from '../places/operations.ts'
import { channels, servers } from '../places/places.ts'
import { lastSeen } from '../places/presence.ts'
import { projects } from '../places/projects.ts'
import { seatsGiven } from '../places/rights.ts'
import { voiceUsage } from '../places/voice.ts'
import { PLANS, planViewOf, walletViewOf } from '../places/wallets.ts'
import { shortLine } from '../server/fields.ts'
import type { AnyCaller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { checkOperator } from './operator-access.ts'

const DOLLAR = 1_000_000
const noTenant = { tenantId: null, tenantName: '' }

export function userRows(context: AnyCaller): OutputOf<typeof OpsUserRow>[] {
  checkOperator(context)
  const { store } = context
  const people = [...accounts(store).values()].filter(({ kind, deletedAt }) => kind === 'person' && !deletedAt)
  return people.map(account => {
    const { id, name: handle, email, bannedAt, banReason, statusAt, updatedAt } = account
    const owned = [...servers(store).values()].filter(({ ownerId }) => ownerId === id)
    const business = owned.find(({ kind }) => kind === 'business')
    return {
      id,
      handle,
      name: shownName(account).trim() || handle,
      email: shortLine(email, 200),
      ...(business ? { tenantId: business.id, tenantName: business.name } : noTenant),
      status: bannedAt ? 'banned' : 'active',
      operator: operators(store).get(id) === true,
      comped: false,
      ...moneyOf(context, id),
      sessions: openSessions(store, id),
      client: '',
      ownedServerIds: owned.map(server => server.id),
      banReason,
      lastActiveAt: lastSeen(store).get(id) ?? statusAt ?? updatedAt,
    }
  })
}

export function serverRows(context: AnyCaller): OutputOf<typeof OpsServerRow>[] {
  checkOperator(context)
  const { store, now } = context
  return [...servers(store).values()].map(({ id, placeId, name, kind = 'community', ownerId, closed, updatedAt }) => ({
    id,
    name,
    ...(kind === 'business' ? { tenantId: id, tenantName: name } : noTenant),
    kind,
    ownerId,
    ownerHandle: accounts(store).get(ownerId)?.name ?? ownerId,
    members: [...members(store, id).values()].filter(known => known.kind === 'person').length,
    projects: projectsIn(store, id),
    bots: botsIn(store, placeId).length,
    voiceHours: voiceUsage(context, placeId).usedHours ?? 0,
    voiceCapOverride: serverOverrides(store).get(id)?.voiceCapHours ?? null,
    spend30dUsd: moneyOf(context, placeId).spend30dUsd,
    joinsPaused: (joinPauses(store).get(id) ?? '') > now,
    status: closed ? 'closed' : 'open',
    closeReason: closed?.reason,
    lastActiveAt: [...channels(store, id).values()].reduce(
      (last, { lastAt = '' }) => (lastAt > last ? lastAt : last),
      updatedAt,
    ),
  }))
}

/** An organisation is whoever pays for the seats of a server. */
export function tenantRows(context: AnyCaller): OutputOf<typeof OpsTenantRow>[] {
  checkOperator(context)
  const { store, now } = context
  const businesses = [...servers(store).values()].filter(({ kind }) => kind === 'business')
  return businesses.map(({ id, placeId, name, emailDomains = [] }) => {
    const money = moneyOf(context, placeId)
    const seatCap = walletViewOf(store, placeId, now).standing?.seats?.count ?? 1
    return {
      id,
      name,
      domains: emailDomains.map(domain => shortLine(domain, 200)),
      plan: PLANS.business.name,
      comped: false,
      seats: seatsGiven(store, placeId),
      seatCap,
      serverIds: [id],
      ...money,
      status: money.creditsUsd < LOW_CREDIT_USD ? 'low-credit' : 'active',
    }
  })
}

const LOW_CREDIT_USD = 20

function moneyOf({ store, now }: AnyCaller, walletId: string) {
  const { balanceMicros, standing } = walletViewOf(store, walletId, now)
  const { starter } = planViewOf(store, walletId, now)
  const used = standing?.meters?.reduce((total, { costMicros }) => total + costMicros, 0) ?? 0
  return { creditsUsd: ((balanceMicros ?? 0) + (starter?.remainingMicros ?? 0)) / DOLLAR, spend30dUsd: used / DOLLAR }
}

/** A project has the id of its channel. */
const projectsIn = (store: Store, serverId: string) =>
  [...channels(store, serverId).values()].filter(({ id }) => projects(store).get(id)).length
