import { health } from '#modules/health/contract.ts'
import type { HealthIncident, Pulse } from '#modules/health/data.ts'
import { recordsOf } from '../records/records.ts'
import { defineHandlers, type AnyCaller } from '../server/handlers.ts'

const pulses = recordsOf(health, 'Pulse')
const incidents = recordsOf(health, 'HealthIncident', { newestBy: 'lastSeenAt' })

/** Later than this after the last pulse, something is wrong with the pulses themselves. */
const STALE_MINUTES = 45
const GREEN_PULSES = 2
/** So many reports within the window are a spike. */
const SPIKE = 10
const WINDOW_MS = 10 * 60_000

type Report = Pick<HealthIncident, 'placeId' | 'fingerprint' | 'source' | 'severity' | 'title' | 'summary'> &
  Partial<HealthIncident>

export const healthModule = defineHandlers(health, {
  // Nothing runs here that could be tried, so these tell what the last pulse found.
  probe({ placeId, env }, context) {
    const checks = lastPulse(context, placeId)?.checks.filter(({ kind }) => kind !== 'mechanical') ?? []
    return { placeId, env, ...resultOf(checks, context) }
  },

  runChecks({ placeId, scope, sha, force }, context) {
    const all = pulses.list({ placeId, limit: Infinity }, context)
    const skipped = scope !== 'discover' && !force && all.some(known => known.sha === sha && known.status === 'healthy')
    const checks = skipped ? [] : (all[0]?.checks.filter(({ kind }) => kind === 'mechanical') ?? [])
    return { placeId, scope, sha, skipped, ...resultOf(checks, context) }
  },

  telemetry({ placeId, env }, context) {
    const last = lastPulse(context, placeId)
    const staleMinutes = last && Math.floor((Date.parse(context.now) - Date.parse(last.at)) / 60_000)
    return {
      placeId,
      env,
      checkedAt: context.now,
      lastPulseAt: last?.at,
      staleMinutes,
      deadManAlert: staleMinutes !== undefined && staleMinutes > STALE_MINUTES,
      openIncidents: openIncidents(context, placeId).length,
      signals: last?.signals ?? {},
    }
  },

  listPulses: (input, context) => ({ items: pulses.list(input, context) }),
  /** Those that are over come last, so that a part of the list misses nothing that is still open. */
  listIncidents({ limit, ...wanted }, context) {
    const all = incidents.list({ ...wanted, limit: Infinity }, context)
    const isOver = ({ status }: HealthIncident) => Number(status === 'resolved')
    return { items: all.toSorted((a, b) => isOver(a) - isOver(b)).slice(0, limit) }
  },

  recordPulse(input, context) {
    const { placeId, checks, status } = input
    pulses.check({ placeId }, context)
    const pulse = pulses.make(context, { ...input, recordedBy: context.userId })
    const seen = new Set(checks.filter(({ ok }) => !ok).map(check => check.fingerprint))
    for (const known of openIncidents(context, placeId)) {
      if (seen.has(known.fingerprint) || status !== 'healthy') continue
      const healthyStreak = known.healthyStreak + 1
      const over = healthyStreak >= GREEN_PULSES && ({ status: 'resolved', resolvedAt: context.now } as const)
      incidents.change(context, known, { healthyStreak, lastPulseId: pulse.id, ...over }, 'incidentUpdated')
    }
    for (const { ok, fingerprint, name: title, summary = title, statusCode } of checks) {
      if (ok || !fingerprint) continue
      const report = { placeId, fingerprint, title, summary, statusCode, lastPulseId: pulse.id }
      takeIn(context, { ...report, source: 'pulse', severity: 'high' })
    }
    return pulse
  },

  reportError(input, context) {
    const { placeId } = input
    incidents.check({ placeId }, context)
    const before = known(context, input)
    const incident = takeIn(context, input)
    const isNew = !before
    const shouldWakeSre = isNew || incident.windowCount === SPIKE
    const result = { placeId, reportedBy: context.userId, incident, isNew, shouldWakeSre }
    context.emit('errorReported', result)
    return result
  },

  updateIncident({ placeId, id, status, ...said }, context) {
    const before = incidents.get({ placeId, id }, context)
    // What is over comes back only as a new report.
    if (before.status === 'resolved' && status !== 'resolved') throw context.refuse('INVALID_TRANSITION')
    const resolvedAt = status === 'resolved' ? (before.resolvedAt ?? context.now) : undefined
    const { summary = before.summary, claimedBy = before.claimedBy } = said
    return incidents.change(context, before, { status, summary, claimedBy, resolvedAt })
  },

  remove({ placeId }, context) {
    const gone = { pulses, incidents }
    const counts = { pulses: 0, incidents: 0 }
    for (const kind of ['pulses', 'incidents'] as const) {
      const rows = gone[kind].list({ placeId, limit: Infinity }, context)
      for (const { id } of rows) gone[kind].rows(context.store).remove(id)
      counts[kind] = rows.length
    }
    context.emit('removed', { placeId, ...counts })
    return { placeId, ...counts }
  },
})

const lastPulse = (context: AnyCaller, placeId: string) => pulses.list({ placeId, limit: 1 }, context)[0]

const resultOf = (checks: Pulse['checks'], { now: checkedAt }: AnyCaller) => ({
  ok: checks.every(({ ok }) => ok),
  checkedAt,
  latencyMs: checks.reduce((total, { latencyMs = 0 }) => total + latencyMs, 0),
  checks,
})

const openIncidents = ({ store }: AnyCaller, placeId: string) =>
  [...incidents.rows(store).values()].filter(row => row.placeId === placeId && row.status !== 'resolved')

const known = ({ store }: AnyCaller, { placeId, fingerprint }: Pick<Report, 'placeId' | 'fingerprint'>) =>
  [...incidents.rows(store).values()].find(row => row.placeId === placeId && row.fingerprint === fingerprint)

/** Reports with one fingerprint are one incident, which opens again when it comes back. */
function takeIn(context: AnyCaller, report: Report): HealthIncident {
  const { now } = context
  const before = known(context, report)
  const seen = { ...report, lastSeenAt: now, healthyStreak: 0 }
  if (!before) {
    const first = { ...seen, firstSeenAt: now, occurrences: 1, windowStartAt: now, windowCount: 1 }
    return incidents.make(context, first, 'incidentUpdated')
  }
  const { windowStartAt = now, windowCount = 0, occurrences } = before
  const goesOn = Date.parse(now) - Date.parse(windowStartAt) < WINDOW_MS
  const window = goesOn ? { windowCount: windowCount + 1 } : { windowStartAt: now, windowCount: 1 }
  const back = before.status === 'resolved' && ({ status: 'open', resolvedAt: undefined } as const)
  return incidents.change(
    context,
    before,
    { ...seen, ...window, ...back, occurrences: occurrences + 1 },
    'incidentUpdated',
  )
}
