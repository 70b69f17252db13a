import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredAs, offeredOnApproval } from '../offered.ts'
import * as data from './data.ts'

const { GoldenSignals, HealthCheck, HealthIncident, IncidentStatus, placeId, Pulse } = data
const { ChecksReport, ErrorReportResult, ProbeReport, Removed, TelemetryReport } = data

const ByPlace = z.object({ placeId })
const upTo100 = z.int().min(1).max(100)

const reads = { effect: 'read', errors: {}, capability: 'health.read' } as const
const writes = { effect: 'write', errors: {}, capability: 'health.write' } as const
const example = { placeId: 'server:s-1' }
const topic = 'places:{placeId}:health'

export const health = defineContract({
  name: 'health',
  description: 'The health of a place’s running service: its checks, pulses and incidents.',
  data: {
    HealthCheck,
    GoldenSignals,
    Pulse,
    HealthIncident,
    ProbeReport,
    ChecksReport,
    TelemetryReport,
    ErrorReportResult,
    Removed,
  },
  states: {
    record: 'HealthIncident',
    field: 'status',
    list: data.incidentStatuses,
    initial: 'open',
    moves: {},
  },
  requestIds: { keepHours: 24 },
  commands: {
    probe: {
      ...reads,
      ...offeredAs('Probed environment health', 'Probing environment health'),
      description: 'Try an environment from outside, and tell how each check went.',
      input: z.object({
        placeId,
        env: data.Environment.default('dev'),
        targets: z.array(data.ProbeTarget).max(20).optional(),
      }),
      output: ProbeReport,
      example,
    },
    runChecks: {
      ...reads,
      ...offeredAs('Ran workspace mechanical checks', 'Running workspace mechanical checks'),
      description:
        'List or run the checks of the code. What already has a healthy pulse is skipped at once, unless forced.',
      input: z.object({
        placeId,
        scope: data.CheckScope.default('affected'),
        sha: data.sha.optional(),
        baseSha: data.sha.optional(),
        targets: z.array(data.name).max(30).optional(),
        force: z.boolean().default(false),
      }),
      output: ChecksReport,
      example,
    },
    telemetry: {
      ...reads,
      ...offeredAs('Read health telemetry', 'Reading health telemetry'),
      description: 'Read the live signals, and how long ago the last pulse was.',
      input: z.object({
        placeId,
        env: data.Environment.default('dev'),
        sinceMinutes: z.int().min(5).max(1440).default(30),
      }),
      output: TelemetryReport,
      example,
    },
    listPulses: {
      ...reads,
      ...offeredAs('Listed health pulses', 'Listing health pulses'),
      description: 'List recent pulses, newest first.',
      input: z.object({ placeId, limit: upTo100.default(24) }),
      output: z.object({ items: z.array(Pulse) }),
      example,
    },
    listIncidents: {
      ...reads,
      ...offeredAs('Listed health incidents', 'Listing health incidents'),
      description: 'List incidents, optionally those of one status.',
      input: z.object({ placeId, status: IncidentStatus.optional(), limit: upTo100.default(50) }),
      output: z.object({ items: z.array(HealthIncident) }),
      example,
    },
    recordPulse: {
      ...writes,
      ...offeredAs('Recorded a health pulse', 'Recording a health pulse'),
      description: 'Record a finished pulse. An incident that stays clear through two green ones resolves itself.',
      consequence: null,
      input: z.object({
        placeId,
        cause: data.PulseCause,
        sha: data.sha.optional(),
        status: data.PulseStatus,
        summary: data.summary,
        checks: data.checks.default([]),
        signals: GoldenSignals.default({ workerErrors: 0, clientErrors: 0 }),
        changeIds: data.changeIds.default([]),
      }),
      output: Pulse,
      emits: ['pulseRecorded'],
      example: { ...example, cause: 'timer', status: 'healthy', summary: 'All checks pass' },
    },
    reportError: {
      ...writes,
      ...offeredAs('Reported a runtime error', 'Reporting a runtime error'),
      description: 'Take in one live error. Those with one fingerprint are one incident.',
      consequence: null,
      input: z.object({
        placeId,
        source: data.IncidentSource,
        fingerprint: data.fingerprint,
        severity: data.Severity.default('high'),
        title: data.name,
        summary: data.summary,
        route: data.route.optional(),
        statusCode: data.statusCode.optional(),
      }),
      output: ErrorReportResult,
      emits: ['errorReported', 'incidentUpdated'],
      example: {
        ...example,
        source: 'worker',
        fingerprint: 'uploads-500',
        title: 'Uploads fail',
        summary: 'The store answers 500',
      },
    },
    updateIncident: {
      ...writes,
      ...offeredAs('Updated a health incident', 'Updating a health incident'),
      description: 'Take an incident on, say more about it, or resolve it.',
      consequence: null,
      input: z.object({
        placeId,
        id,
        status: IncidentStatus,
        summary: data.summary.optional(),
        claimedBy: id.optional(),
      }),
      output: HealthIncident,
      errors: {
        NOT_FOUND: { status: 404, message: 'No incident with this id in this place' },
        INVALID_TRANSITION: {
          status: 409,
          message: 'Incident cannot transition directly from its current status to the requested status',
        },
      },
      emits: ['incidentUpdated'],
      example: { ...example, id: 'incident-1', status: 'resolved' },
    },
    remove: {
      ...offeredOnApproval('Removed health records', 'Removing health records'),
      description: 'Delete all pulses and incidents of a place.',
      consequence: 'Deletes all pulses and incidents here',
      effect: 'destructive',
      input: ByPlace,
      output: Removed,
      errors: {},
      capability: 'health.write',
      emits: ['removed'],
      example,
    },
  },
  events: {
    pulseRecorded: { description: 'A pulse was recorded.', topic, payload: Pulse },
    errorReported: { description: 'A live error was taken in.', topic, payload: ErrorReportResult },
    incidentUpdated: { description: 'An incident changed.', topic, payload: HealthIncident },
    removed: { description: 'A place’s pulses and incidents were removed.', topic, payload: Removed },
  },
})
