import { ops } from '#modules/ops/contract.ts'
import type { OpsErrorIssue, OpsFlag } from '#modules/ops/data.ts'
import { accounts, nameOf } from '../people/accounts.ts'
import {
  errorIssues,
  flags,
  operatorAudit,
  pauseJoins,
  recordOperation,
  serverOverrides,
  setFlag,
  triageRuns,
} from '../places/operations.ts'
import { openReports, reportedPerson } from '../places/reports.ts'
import { FOREVER, shortLine } from '../server/fields.ts'
import { defineHandlers, type AnyCaller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { checkOperator } from './operator-access.ts'
import { serverRows, tenantRows, userRows } from './ops-directory.ts'
import { supportAction } from './ops-support.ts'
import { telemetryOf } from './ops-telemetry.ts'

const HOURS = 24

export const opsModule = defineHandlers(ops, {
  overview(_, context) {
    const open = errorIssues.list({ status: 'open' }, context)
    const { p95Ms, timeoutRescues } = triageSummary(context)
    return {
      openErrors: open.length,
      newRegressionCount: open.filter(({ isNew }) => isNew).length,
      triageP95Ms: p95Ms,
      timeoutRescues,
      activeFlags: flags(context.store),
      attention: attentionOf(context, open),
      auditCount: operatorAudit.rows(context.store).size,
    }
  },

  listFlags(_, context) {
    checkOperator(context)
    return { items: flags(context.store) }
  },

  setFlag({ key, value, reason }, context) {
    checkOperator(context)
    const known = flags(context.store).find(flag => flag.key === key)
    if (!known) throw context.refuse('UNKNOWN_FLAG')
    if (typeof value !== typeof known.defaultValue) throw context.refuse('INVALID_VALUE')
    setFlag(context, key, value)
    const changed: OpsFlag = { ...known, value, updatedBy: context.userId, updatedAt: context.now }
    context.emit('flagUpdated', changed)
    const values = { fromValue: String(known.value), toValue: String(value).slice(0, 200) }
    recordOperation(context, { category: 'flag', targetKey: key, summary: `Updated ${key}`, ...values, reason })
    return changed
  },

  listErrors(wanted, context) {
    const all = errorIssues.list({ ...wanted, limit: Infinity }, context)
    const hourlyTotals = Array.from({ length: HOURS }, (_, hour) =>
      all.reduce((total, { hourlyCounts }) => total + (hourlyCounts[hour] ?? 0), 0),
    )
    return { items: all.slice(0, wanted.limit), hourlyTotals }
  },

  recordError({ hourlyCounts, ...input }, context) {
    errorIssues.check({}, context)
    const { store, now: lastSeenAt } = context
    const known = [...errorIssues.rows(store).values()].find(({ externalId }) => externalId === input.externalId)
    const counts = hourlyCounts ?? [...Array(HOURS - 1).fill(0), input.events]
    const seen = { ...input, hourlyCounts: counts, lastSeenAt, status: 'open' as const }
    if (!known) return errorIssues.make(context, seen)
    const events = known.events + input.events
    const again = { ...seen, events, users: Math.max(known.users, input.users) }
    return errorIssues.change(context, known, { ...again, resolvedAt: undefined, resolvedBy: undefined })
  },

  resolveError({ id, resolved }, context) {
    const known = errorIssues.get({ id }, context)
    const status = resolved ? 'resolved' : 'open'
    if (known.status === status) return known
    const by = resolved ? { resolvedAt: context.now, resolvedBy: context.userId } : {}
    const fields = { status, resolvedAt: undefined, resolvedBy: undefined, ...by } as const
    const changed = errorIssues.change(context, known, fields)
    const summary = resolved ? 'Resolved an error' : 'Reopened an error'
    const values = { fromValue: known.status, toValue: status }
    recordOperation(context, { category: 'error', targetKey: known.externalId, summary, ...values })
    return changed
  },

  recordTriageRun: triageRuns.create(),
  listTriageRuns: ({ limit }, context) => triageSummary(context, limit),

  getServerOverride({ serverId }, context) {
    checkOperator(context)
    return serverOverrides(context.store).get(serverId) ?? null
  },

  setServerOverride({ serverId, voiceCapHours, joinsPaused, reason }, context) {
    checkOperator(context)
    const { store, userId, now, emit } = context
    const none = { serverId, voiceCapHours: null, joinsPaused: false }
    const known = serverOverrides(store).get(serverId) ?? none
    const changed = {
      ...known,
      ...(voiceCapHours !== undefined && { voiceCapHours }),
      ...(joinsPaused !== undefined && { joinsPaused }),
      updatedBy: userId,
      updatedAt: now,
    }
    serverOverrides(store).put(serverId, changed)
    if (joinsPaused !== undefined) pauseJoins(context, serverId, joinsPaused)
    emit('serverOverrideUpdated', changed)
    const told = ({ voiceCapHours: cap, joinsPaused: paused }: typeof none | typeof known) =>
      `${cap === null ? 'Default cap' : `${cap} h`}, joins ${paused ? 'paused' : 'open'}`
    const values = { fromValue: told(known), toValue: told(changed) }
    recordOperation(context, {
      category: 'support',
      targetKey: serverId,
      summary: 'Updated server limits',
      ...values,
      reason,
    })
    return changed
  },

  listAudit({ since = '', until = FOREVER, cursor, limit, ...wanted }, context) {
    const all = operatorAudit.list({ ...wanted, limit: Infinity }, context)
    const rows = all.filter(({ at }) => at >= since && at <= until)
    const list = `audit ${since} ${until} ${JSON.stringify(wanted)}`
    const page = pageOf({ list, rows, keyOf: ({ at, id }) => `${at} ${id}`, newestFirst: true }, { cursor, limit })
    if (!page) throw context.refuse('INVALID_CURSOR')
    return page
  },

  listUsers: (wanted, context) => found(userRows(context), wanted, row => [row.handle, row.name, row.email, row.id]),
  listServers: (wanted, context) => found(serverRows(context), wanted, row => [row.name, row.ownerHandle, row.id]),
  listTenants: (wanted, context) => found(tenantRows(context), wanted, row => [row.name, ...row.domains, row.id]),

  supportAction,
  telemetry: ({ windowDays }, context) => telemetryOf(context, windowDays),
})

function triageSummary(context: AnyCaller, limit = 50) {
  const items = triageRuns.list({ limit }, context)
  const times = items.map(({ latencyMs }) => latencyMs).sort((a, b) => a - b)
  const at = (share: number) => times[Math.ceil(times.length * share) - 1] ?? 0
  const fallbackCount = items.filter(({ fallback }) => fallback).length
  return {
    items,
    p50Ms: at(0.5),
    p95Ms: at(0.95),
    primaryCount: items.length - fallbackCount,
    fallbackCount,
    timeoutRescues: items.filter(({ fallback, fallbackMs }) => fallback && fallbackMs !== undefined).length,
  }
}

/** What an operator should look at first. */
function attentionOf(context: AnyCaller, open: readonly OpsErrorIssue[]) {
  const errors = open
    .filter(({ isNew }) => isNew)
    .map(({ id, title, events, users }) => ({
      id: `error-${id}`,
      severity: 'error' as const,
      title,
      detail: `${events} events, ${users} people`,
      targetKind: 'error' as const,
      targetId: id,
    }))
  const servers = telemetryOf(context, 7)
    .voiceServers.filter(({ near, over }) => near || over)
    .map(({ serverId, name, usedHours, capHours }) => ({
      id: `voice-${serverId}`,
      severity: 'warning' as const,
      title: `${name} is close to its voice cap`,
      detail: `${usedHours} of ${capHours} hours this month`,
      targetKind: 'server' as const,
      targetId: serverId,
    }))
  const reports = openReports(context.store).flatMap(report => {
    const person = accounts(context.store).get(reportedPerson(context.store, report))
    // Whoever is banned or gone could never be banned for it, and it would stand here for good.
    if (!person || person.bannedAt) return []
    return {
      id: `report-${report.id}`,
      severity: 'warning' as const,
      title: `${nameOf(context.store, report.targetUser)} was reported`,
      detail: shortLine([report.reason, report.note, report.snapshot?.text].filter(Boolean).join(': '), 200),
      targetKind: 'user' as const,
      targetId: person.id,
    }
  })
  return [...errors, ...reports, ...servers]
}

type Search = { readonly query?: string | undefined; readonly limit: number }

function found<Row>(rows: readonly Row[], { query = '', limit }: Search, textsOf: (row: Row) => readonly string[]) {
  const wanted = query.trim().toLowerCase()
  const items = rows.filter(row => textsOf(row).some(text => text.toLowerCase().includes(wanted)))
  return { items: items.slice(0, limit) }
}
