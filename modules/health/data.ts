import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, trimmedText } from '../fields.ts'

export const placeId = filledText(200)
export const name = trimmedText(200)
export const summary = trimmedText(2000)
export const fingerprint = trimmedText(200).describe('The same for every report of one trouble')
export const sha = trimmedText(120)
export const route = trimmedText(300)
export const statusCode = z.int().min(100).max(599)

export const Environment = z.enum(['dev', 'prod'])
export const PulseCause = z.enum(['timer', 'deploy', 'alert'])
export const PulseStatus = z.enum(['healthy', 'warning', 'failing'])
export const CheckKind = z.enum(['e2e', 'http', 'rpc', 'sfu', 'deploy', 'mechanical', 'custom'])
export const CheckScope = z.enum(['discover', 'affected', 'mechanical', 'live'])
export const IncidentSource = z.enum(['pulse', 'client', 'worker', 'deploy'])
export const Severity = z.enum(['critical', 'high', 'medium', 'low'])
export const incidentStatuses = ['open', 'investigating', 'resolved'] as const
export const IncidentStatus = z.enum(incidentStatuses)

export const HealthCheck = z.object({
  name,
  kind: CheckKind,
  ok: z.boolean(),
  statusCode: statusCode.optional(),
  latencyMs: count.optional(),
  fingerprint: fingerprint.optional(),
  summary: summary.optional(),
})

export const GoldenSignals = z.object({
  deploySha: sha.optional(),
  mainSha: sha.optional().describe('The head of the main branch'),
  deployLagMinutes: count.optional(),
  workerErrors: count.default(0),
  clientErrors: count.default(0),
  p95LatencyMs: count.optional(),
  rateLimitHits: count.optional(),
})

export const checks = z.array(HealthCheck).max(50)
export const changeIds = z.array(id).max(50).describe('The landed changes that it covers')

export type Pulse = z.output<typeof Pulse>
export const Pulse = z.object({
  id,
  placeId,
  cause: PulseCause,
  sha: sha.optional(),
  status: PulseStatus,
  summary,
  checks,
  signals: GoldenSignals,
  changeIds,
  recordedBy: id,
  at: dateTime,
})

export type HealthIncident = z.output<typeof HealthIncident>
export const HealthIncident = z.object({
  id,
  placeId,
  fingerprint,
  source: IncidentSource,
  status: IncidentStatus,
  severity: Severity,
  title: name,
  summary,
  route: route.optional(),
  statusCode: statusCode.optional(),
  occurrences: z.int().min(1),
  healthyStreak: count.describe('Green pulses in a row since it was last seen'),
  firstSeenAt: dateTime,
  lastSeenAt: dateTime,
  lastPulseId: id.optional(),
  claimedBy: id.optional(),
  resolvedAt: dateTime.optional(),
  windowStartAt: dateTime.optional().describe('Since when reports are counted, so that a spike is seen'),
  windowCount: count.optional(),
  lastAlertAt: dateTime.optional(),
})

export const ProbeTarget = z.object({ name, kind: CheckKind, path: route })

const ran = { ok: z.boolean(), checkedAt: dateTime, latencyMs: count, checks: z.array(HealthCheck) }
export const ProbeReport = z.object({ placeId, env: Environment, ...ran })
export const ChecksReport = z.object({
  placeId,
  scope: CheckScope,
  sha: sha.optional(),
  skipped: z.boolean(),
  ...ran,
})

export const TelemetryReport = z.object({
  placeId,
  env: Environment,
  checkedAt: dateTime,
  lastPulseAt: dateTime.optional(),
  staleMinutes: count.optional().describe('Since the last pulse'),
  deadManAlert: z.boolean().describe('Whether pulses have stopped coming'),
  openIncidents: count,
  signals: GoldenSignals,
})

export const ErrorReportResult = z.object({
  placeId,
  reportedBy: id,
  incident: HealthIncident,
  isNew: z.boolean(),
  shouldWakeSre: z.boolean().describe('Whether the reliability responder is to be woken'),
})

export const Removed = z.object({ placeId, pulses: count, incidents: count })
