import type { ChargeCheck } from '#modules/billing/data.ts'
import { member } from '#modules/member/contract.ts'
import { ops } from '#modules/ops/contract.ts'
import type { OpsAuditEntry, OpsFlag, OpsServerOverride } from '#modules/ops/data.ts'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import type { OutputOf } from '#core/schema.ts'
import { operators } from '../people/accounts.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import { FOREVER } from '../server/fields.ts'
import type { Store } from '../server/store.ts'
import { joinPauses } from './invites.ts'

const onlyOperators = {
  may: ({ store, userId }: { readonly store: Store; readonly userId: string }) => operators(store).get(userId) === true,
}

export const errorIssues = recordsOf(ops, 'OpsErrorIssue', { ...onlyOperators, newestBy: 'lastSeenAt' })
export const triageRuns = recordsOf(ops, 'OpsTriageRun', onlyOperators)
export const operatorAudit = recordsOf(ops, 'OpsAuditEntry', onlyOperators)
export const serverOverrides = (store: Store) => store.table<OpsServerOverride>('serverOverrides')

/** Closes a server to newcomers until somebody opens it again, or opens it, whatever its own admins had chosen. */
export function pauseJoins(change: Change & { readonly userId: string }, serverId: string, joinsPaused: boolean) {
  const { store, userId: updatedBy, now: updatedAt, publish } = change
  const known = serverOverrides(store).get(serverId) ?? { serverId, voiceCapHours: null }
  serverOverrides(store).put(serverId, { ...known, joinsPaused, updatedBy, updatedAt })
  if (joinsPaused) joinPauses(store).put(serverId, FOREVER)
  else joinPauses(store).remove(serverId)
  publish(member, 'joinsPaused', { serverId, pausedUntil: joinPauses(store).get(serverId) })
}

// What other jobs of the service would find out.
export const chargeChecks = (store: Store) => store.table<OutputOf<typeof ChargeCheck>>('chargeChecks')
export const heartbeats = (store: Store) => store.table<OpsTelemetry['heartbeats'][number]>('heartbeats')

type Deed = Omit<OpsAuditEntry, 'id' | 'actorId' | 'at'>

/** Notes what an operator changed. */
export function recordOperation(change: Change & { readonly userId: string }, deed: Deed): OpsAuditEntry {
  return operatorAudit.make(change, { ...deed, actorId: change.userId }, 'auditRecorded')
}

const FLAGS: readonly Pick<OpsFlag, 'key' | 'kind' | 'description' | 'defaultValue'>[] = [
  {
    key: 'decision-gateway',
    kind: 'string',
    description: 'Which gateway judges landed changes first',
    defaultValue: 'vercel',
  },
  { key: 'health', kind: 'rollout', description: 'How many servers see main health', defaultValue: 25 },
  { key: 'voice-cap-hours', kind: 'number', description: 'Free voice hours of a server in a month', defaultValue: 50 },
  {
    key: 'charge-gap-share',
    kind: 'number',
    description: 'How far our count may be from what providers bill',
    defaultValue: 5,
  },
  { key: 'signup-limit-per-hour', kind: 'number', description: 'New accounts in an hour', defaultValue: 10 },
]

const setFlags = (store: Store) => store.table<Pick<OpsFlag, 'value' | 'updatedBy' | 'updatedAt'>>('flags')

export const flags = (store: Store): OpsFlag[] =>
  FLAGS.map(flag => {
    const untouched = { value: flag.defaultValue, updatedBy: 'harborloom', updatedAt: '2026-01-01T00:00:00.000Z' }
    return { ...flag, ...(setFlags(store).get(flag.key) ?? untouched) }
  })

export function setFlag(
  { store, userId, now }: Change & { readonly userId: string },
  key: string,
  value: OpsFlag['value'],
) {
  setFlags(store).put(key, { value, updatedBy: userId, updatedAt: now })
}

/** The free voice hours of a scope in a month: those set apart for the server, or everybody's. */
export function voiceCapOf(store: Store, scopeId: string): number {
  const everybodys = flags(store).find(({ key }) => key === 'voice-cap-hours')?.value
  return serverOverrides(store).get(scopeId.replace('server:', ''))?.voiceCapHours ?? Number(everybodys)
}
