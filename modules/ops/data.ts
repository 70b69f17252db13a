import { z } from '#core/zod.ts'
import { count, dateTime, textUpTo, trimmedText } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const opsId = trimmedText(200)
export const shortText = trimmedText(200)
export const longText = trimmedText(2000)
const name = textUpTo(200)
const reason = textUpTo(1000)
const dollars = z.number()
const score = z.number().min(0).max(1)

export const flagKey = trimmedText(80)
export const flagValue = z.union([z.boolean(), z.number(), z.string()])
export const Surface = z.enum(['worker', 'desktop', 'web'])
export const ErrorLevel = z.enum(['error', 'warning'])
export const ErrorStatus = z.enum(['open', 'resolved'])
export const AuditCategory = z.enum(['flag', 'support', 'error'])
export const SupportAction = z.enum([
  'banUser',
  'restoreUser',
  'closeServer',
  'reopenServer',
  'grantCredits',
  'revokeSessions',
  'transferServerOwner',
])
export const hourlyCounts = z.array(count).length(24).describe('The last 24 hours, one an hour')
export const voiceCapHours = z.int().min(10).max(5000)

export type OpsFlag = z.output<typeof OpsFlag>
export const OpsFlag = z.object({
  key: flagKey,
  kind: z.enum(['boolean', 'number', 'string', 'rollout']),
  description: shortText,
  value: flagValue,
  defaultValue: flagValue,
  updatedBy: opsId,
  updatedAt: dateTime,
})

/** What somebody reports about an error in production. */
export const reportedError = {
  externalId: shortText.describe('Its id in the system that reported it'),
  title: shortText,
  culprit: shortText.describe('Where it happened, such as a file and a line'),
  surface: Surface,
  release: shortText,
  frame: longText.describe('The top of its stack'),
}

export type OpsErrorIssue = z.output<typeof OpsErrorIssue>
export const OpsErrorIssue = z.object({
  id: opsId,
  ...reportedError,
  level: ErrorLevel,
  isNew: z.boolean(),
  events: z.int().min(1),
  users: count,
  hourlyCounts,
  status: ErrorStatus,
  lastSeenAt: dateTime,
  resolvedAt: dateTime.optional(),
  resolvedBy: opsId.optional(),
})

/** How the judging of a landed change went. */
export const triageRun = {
  changeId: opsId,
  title: shortText,
  gateway: z.enum(['vercel', 'cloudflare']),
  latencyMs: count,
  fallbackMs: count.optional(),
  verdict: z.enum(['verified', 'review']),
  runtimeScore: score,
  sensitiveScore: score,
  checksScore: score,
  blastScore: z.number().min(0).max(3),
}

export type OpsTriageRun = z.output<typeof OpsTriageRun>
export const OpsTriageRun = z.object({
  id: opsId,
  ...triageRun,
  fallback: z.boolean().describe('Whether the second gateway answered'),
  at: dateTime,
})

export const OpsTriageSummary = z.object({
  items: z.array(OpsTriageRun),
  p50Ms: count,
  p95Ms: count,
  primaryCount: count,
  fallbackCount: count,
  timeoutRescues: count,
})

export type OpsServerOverride = z.output<typeof OpsServerOverride>
export const OpsServerOverride = z.object({
  serverId: opsId,
  voiceCapHours: voiceCapHours.nullable(),
  joinsPaused: z.boolean(),
  updatedBy: opsId,
  updatedAt: dateTime,
})

export type OpsAuditEntry = z.output<typeof OpsAuditEntry>
export const OpsAuditEntry = z.object({
  id: opsId,
  actorId: opsId,
  category: AuditCategory,
  targetKey: shortText.describe('What was changed'),
  summary: shortText,
  fromValue: name,
  toValue: name,
  reason: reason.optional(),
  at: dateTime,
})

export const OpsAuditPage = pageOf(OpsAuditEntry)

export const OpsAttentionItem = z.object({
  id: opsId,
  severity: z.enum(['error', 'warning', 'info']),
  title: shortText,
  detail: shortText,
  targetKind: z.enum(['error', 'server', 'user', 'triage', 'flag']),
  targetId: opsId,
})

export const OpsOverview = z.object({
  openErrors: count,
  newRegressionCount: count,
  triageP95Ms: count,
  timeoutRescues: count,
  activeFlags: z.array(OpsFlag),
  attention: z.array(OpsAttentionItem).describe('Most urgent first'),
  auditCount: count,
})

const tenant = { tenantId: opsId.nullable(), tenantName: name }

export const OpsUserRow = z.object({
  id: opsId,
  handle: shortText,
  name: shortText,
  email: shortText,
  ...tenant,
  status: z.enum(['active', 'banned']),
  operator: z.boolean(),
  comped: z.boolean().describe('Free of charge'),
  creditsUsd: dollars,
  spend30dUsd: dollars,
  sessions: count,
  client: textUpTo(120),
  ownedServerIds: z.array(opsId),
  banReason: reason.optional(),
  lastActiveAt: dateTime,
})

export const OpsServerRow = z.object({
  id: opsId,
  name: shortText,
  ...tenant,
  kind: z.enum(['community', 'business']),
  ownerId: opsId,
  ownerHandle: shortText,
  members: count,
  projects: count,
  bots: count,
  voiceHours: z.number().min(0),
  voiceCapOverride: voiceCapHours.nullable(),
  spend30dUsd: dollars,
  joinsPaused: z.boolean(),
  status: z.enum(['open', 'closed']),
  closeReason: reason.optional(),
  lastActiveAt: dateTime,
})

export const OpsTenantRow = z.object({
  id: opsId,
  name: shortText,
  domains: z.array(shortText),
  plan: shortText,
  comped: z.boolean(),
  seats: count,
  seatCap: z.int().min(1),
  serverIds: z.array(opsId),
  creditsUsd: dollars,
  spend30dUsd: dollars,
  status: z.enum(['active', 'low-credit']),
})

export const OpsSupportResult = z.object({
  ok: z.literal(true),
  action: SupportAction,
  targetId: opsId,
  summary: shortText,
  audit: OpsAuditEntry,
})
