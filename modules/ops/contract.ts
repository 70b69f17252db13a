import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, dateTime, textUpTo } from '../fields.ts'
import { offeredAs, offeredOnApproval, onlyBackend } from '../offered.ts'
import { paging } from '../paging.ts'
import * as data from './data.ts'
import { OpsTelemetry, windowDays } from './telemetry.ts'

const { OpsAttentionItem, OpsAuditEntry, OpsErrorIssue, OpsFlag, OpsOverview, OpsServerOverride } = data
const { OpsServerRow, OpsSupportResult, OpsTenantRow, OpsTriageRun, OpsTriageSummary, OpsUserRow, opsId } = data

const upTo = (max: number) => z.int().min(1).max(max)
const reason = z.string().check(z.trim(), z.maxLength(500)).optional()
const Search = z.object({ query: textUpTo(200).optional(), limit: upTo(200).default(100) })
const itemsOf = <Item extends z.ZodType>(item: Item) => z.object({ items: z.array(item) })

const notFound = { NOT_FOUND: { status: 404, message: 'No record with this id' } }

const reads = { effect: 'read', errors: {}, capability: 'ops.read' } as const
const writes = { effect: 'write', errors: {}, capability: 'ops.write' } as const
const topic = 'ops:global'

export const ops = defineContract({
  name: 'ops',
  description: 'The operators’ view of the service: its flags, errors, support work and figures.',
  data: {
    OpsFlag,
    OpsErrorIssue,
    OpsTriageRun,
    OpsTriageSummary,
    OpsServerOverride,
    OpsAuditEntry,
    OpsAttentionItem,
    OpsOverview,
    OpsUserRow,
    OpsServerRow,
    OpsTenantRow,
    OpsSupportResult,
    OpsTelemetry,
  },
  requestIds: { keepHours: 24 },
  commands: {
    overview: {
      ...reads,
      ...offeredAs('Read operator overview', 'Reading operator overview'),
      description: 'Read what is open, what needs attention first, and the active flags.',
      output: OpsOverview,
    },
    listFlags: {
      ...reads,
      ...offeredAs('Listed runtime flags', 'Listing runtime flags'),
      description: 'List every flag with its value, its default and who set it last.',
      output: itemsOf(OpsFlag),
    },
    setFlag: {
      ...writes,
      ...offeredOnApproval('Updated runtime flag', 'Updating runtime flag'),
      description: 'Give a flag a value of its kind.',
      consequence: 'Changes this flag for the whole service',
      input: z.object({ key: data.flagKey, value: data.flagValue, reason }),
      output: OpsFlag,
      errors: {
        UNKNOWN_FLAG: { status: 404, message: 'Unknown operational flag key' },
        INVALID_VALUE: { status: 400, message: 'Value does not match this flag type' },
      },
      emits: ['flagUpdated', 'auditRecorded'],
      example: { key: 'voice-cap-hours', value: 200 },
    },
    listErrors: {
      ...reads,
      ...offeredAs('Listed production errors', 'Listing production errors'),
      description: 'List errors in production, with how many came in each of the last 24 hours.',
      input: z.object({
        surface: data.Surface.optional(),
        status: data.ErrorStatus.optional(),
        limit: upTo(100).default(50),
      }),
      output: z.object({ items: z.array(OpsErrorIssue), hourlyTotals: data.hourlyCounts }),
      example: { status: 'open' },
    },
    recordError: {
      ...writes,
      ...offeredAs('Recorded production error', 'Recording production error'),
      description: 'Take in an error, or what is new about a known one.',
      consequence: onlyBackend,
      input: z.object({
        ...data.reportedError,
        level: data.ErrorLevel.default('error'),
        isNew: z.boolean().default(false),
        events: z.int().min(1).default(1),
        users: count.default(1),
        hourlyCounts: data.hourlyCounts.optional(),
      }),
      output: OpsErrorIssue,
      emits: ['errorUpdated'],
      example: {
        externalId: 'err-9',
        title: 'Uploads fail',
        culprit: 'src/uploads.ts:40',
        surface: 'worker',
        release: '1.4.0',
        frame: 'at store (src/uploads.ts:40)',
      },
    },
    resolveError: {
      ...writes,
      ...offeredAs('Updated error resolution state', 'Updating error resolution state'),
      description: 'Resolve an error, or open it again.',
      consequence: null,
      input: z.object({ id: opsId, resolved: z.boolean() }),
      output: OpsErrorIssue,
      errors: notFound,
      emits: ['errorUpdated', 'auditRecorded'],
      example: { id: 'error-1', resolved: true },
    },
    recordTriageRun: {
      ...writes,
      ...offeredAs('Recorded triage run', 'Recording triage run'),
      description: 'Record how the judging of a landed change went.',
      consequence: onlyBackend,
      input: z.object({ ...data.triageRun, fallback: z.boolean().default(false) }),
      output: OpsTriageRun,
      emits: ['triageRecorded'],
      example: {
        changeId: 'change-1',
        title: 'Sync photos once',
        gateway: 'cloudflare',
        latencyMs: 900,
        verdict: 'verified',
        runtimeScore: 0.2,
        sensitiveScore: 0,
        checksScore: 0,
        blastScore: 1,
      },
    },
    listTriageRuns: {
      ...reads,
      ...offeredAs('Listed triage runs', 'Listing triage runs'),
      description: 'List recent runs, with how long they took and which gateway answered.',
      input: z.object({ limit: upTo(200).default(50) }),
      output: OpsTriageSummary,
      example: {},
    },
    getServerOverride: {
      ...reads,
      ...offeredAs('Read server override', 'Reading server override'),
      description: 'Read what is set apart for one server, if anything.',
      input: z.object({ serverId: opsId }),
      output: OpsServerOverride.nullable(),
      example: { serverId: 's-1' },
    },
    setServerOverride: {
      ...writes,
      ...offeredOnApproval('Updated server override', 'Updating server override'),
      description: 'Set a server’s own monthly voice cap, clear it with null, or pause its joins.',
      consequence: 'Changes what this server may do',
      input: z.object({
        serverId: opsId,
        voiceCapHours: data.voiceCapHours.nullish(),
        joinsPaused: z.boolean().optional(),
        reason,
      }),
      output: OpsServerOverride,
      emits: ['serverOverrideUpdated', 'auditRecorded'],
      example: { serverId: 's-1', voiceCapHours: 400 },
    },
    listAudit: {
      ...reads,
      ...offeredAs('Listed operator audit log', 'Listing operator audit log'),
      description: 'List what operators changed, newest first, a page at a time.',
      input: z.object({
        category: data.AuditCategory.optional(),
        actorId: opsId.optional(),
        targetKey: data.shortText.optional(),
        since: dateTime.optional(),
        until: dateTime.optional(),
        ...paging({ limit: 50, max: 200 }),
      }),
      output: data.OpsAuditPage,
      errors: { INVALID_CURSOR: { status: 400, message: 'This cursor did not come from a page of this list' } },
      example: { category: 'flag' },
    },
    listUsers: {
      ...reads,
      ...offeredAs('Listed support users', 'Listing support users'),
      description: 'Find people for support.',
      input: Search,
      output: itemsOf(OpsUserRow),
      example: { query: 'mara' },
    },
    listServers: {
      ...reads,
      ...offeredAs('Listed support servers', 'Listing support servers'),
      description: 'Find servers for support.',
      input: Search,
      output: itemsOf(OpsServerRow),
      example: { query: 'tidepool' },
    },
    listTenants: {
      ...reads,
      ...offeredAs('Listed support tenants', 'Listing support tenants'),
      description: 'Find organisations for support.',
      input: Search,
      output: itemsOf(OpsTenantRow),
      example: { query: 'tidepool' },
    },
    supportAction: {
      ...offeredOnApproval('Executed support action', 'Executing support action'),
      description: 'Help a person or a server in one of the guarded ways, with a reason.',
      consequence: 'Does this to an account or server for good',
      effect: 'destructive',
      input: z.object({
        action: data.SupportAction,
        targetId: opsId,
        reason: z.string().check(z.trim(), z.minLength(3), z.maxLength(1000)),
        amountUsd: z.number().min(1).max(5000).optional().describe('The credits to grant'),
        nextOwnerId: opsId.optional().describe('Whom to give the server to'),
      }),
      output: OpsSupportResult,
      errors: { ...notFound, INVALID_ACTION: { status: 400, message: 'Support action parameters are invalid' } },
      capability: 'ops.write',
      emits: ['auditRecorded'],
      example: { action: 'grantCredits', targetId: 'a-1', reason: 'An outage', amountUsd: 20 },
    },
    telemetry: {
      ...reads,
      ...offeredAs('Read operator telemetry', 'Reading operator telemetry'),
      description: 'Read the figures of the service over the last days.',
      input: z.object({ windowDays: windowDays.default(7) }),
      output: OpsTelemetry,
      example: { windowDays: 14 },
    },
  },
  events: {
    flagUpdated: { description: 'A flag got another value.', topic, payload: OpsFlag },
    errorUpdated: { description: 'An error was recorded, resolved or opened again.', topic, payload: OpsErrorIssue },
    triageRecorded: { description: 'A triage run was recorded.', topic, payload: OpsTriageRun },
    serverOverrideUpdated: {
      description: 'A server’s voice cap or its joins were set apart.',
      topic,
      payload: OpsServerOverride,
    },
    auditRecorded: { description: 'An operator’s change was noted.', topic, payload: OpsAuditEntry },
  },
})
