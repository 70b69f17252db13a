import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredAs, onlyBackend } from '../offered.ts'
import * as data from './data.ts'

const { actorId, object, preset, relation, scopeId, subject } = data
const { BatchRevoked, CheckManyResult, CheckResult, Grant, GrantContext, PresetApplied, Revoked, SpendLimitResult } =
  data

const unknownRelation = {
  UNKNOWN_RELATION: { status: 400, message: 'This object type has no such relation in the capability model' },
}

const reads = { effect: 'read', capability: 'capability.read' } as const
const writes = { effect: 'write', capability: 'capability.write' } as const
const topic = 'scopes:{scopeId}:capabilities'

const example = { scopeId: 'server:s-1', object: 'server:s-1', relation: 'can_ask_bots' }

export const capability = defineContract({
  name: 'capability',
  description: 'Who may do what: which subjects hold which relations on which objects.',
  data: {
    GrantContext,
    Grant,
    Revoked,
    BatchRevoked,
    CheckResult,
    CheckManyResult,
    PresetApplied,
    SpendLimitResult,
  },
  requestIds: { keepHours: 24 },
  commands: {
    grant: {
      ...writes,
      ...offeredAs('Granted capability', 'Granting capability'),
      description: 'Grant a relation on an object to a subject. Granted again, only its context changes.',
      consequence: 'Lets others see or do more',
      input: z.object({ scopeId, object, relation, subject, context: GrantContext.nullish() }),
      output: Grant,
      errors: {
        ...unknownRelation,
        INVALID_SUBJECT: { status: 400, message: 'This subject type cannot hold that relation on this object' },
      },
      emits: ['granted'],
      example: { ...example, subject: 'server:s-1#member' },
    },
    revoke: {
      ...writes,
      ...offeredAs('Revoked capability', 'Revoking capability'),
      description: 'Take back one grant, or with no subject every grant of that relation on the object.',
      consequence: 'Takes away what others may see or do',
      input: z.object({ scopeId, object, relation, subject: subject.optional() }),
      output: Revoked,
      errors: {},
      emits: ['revoked'],
      example: { ...example, subject: 'user:a-2' },
    },
    revokeBatch: {
      description: 'Take back every grant of a scope that is on one of the objects, or the subject’s, or both.',
      consequence: onlyBackend,
      effect: 'destructive',
      input: z.object({ scopeId, objects: z.array(object).max(500).optional(), subject: subject.optional() }),
      output: BatchRevoked,
      errors: { EMPTY_FILTER: { status: 400, message: 'Provide at least one object or a subject to revoke' } },
      capability: 'capability.write',
      tool: { reason: 'It cleans up when a membership or a resource goes' },
      cli: true,
      emits: ['batchRevoked'],
      example: { scopeId: 'server:s-1', subject: 'user:a-2' },
    },
    check: {
      ...reads,
      ...offeredAs('Checked capability', 'Checking capability'),
      description: 'Tell whether an actor holds a relation on an object.',
      input: z.object({ scopeId, actorId, object, relation }),
      output: CheckResult,
      errors: unknownRelation,
      example: { ...example, actorId: 'a-1' },
    },
    checkMany: {
      ...reads,
      ...offeredAs('Checked capabilities', 'Checking capabilities'),
      description: 'Tell which of a set of relations an actor holds on an object.',
      input: z.object({ scopeId, actorId, object, relations: z.array(relation).min(1).max(64) }),
      output: CheckManyResult,
      errors: unknownRelation,
      example: { scopeId: 'server:s-1', actorId: 'a-1', object: 'server:s-1', relations: ['can_kick', 'can_ban'] },
    },
    list: {
      ...reads,
      ...offeredAs('Listed capabilities', 'Listing capabilities'),
      description: 'List the grants of a scope, optionally only those of one object, relation or subject.',
      input: z.object({
        scopeId,
        object: object.optional(),
        relation: relation.optional(),
        subject: subject.optional(),
      }),
      output: z.array(Grant),
      errors: {},
      example: { scopeId: 'server:s-1' },
    },
    applyPreset: {
      ...writes,
      description:
        'Grant a starter preset’s relations on an object. Given the previous preset, take away what only that one granted.',
      consequence: 'Changes what everybody here may do',
      input: z.object({ scopeId, object, preset, previousPreset: preset.optional() }),
      output: PresetApplied,
      errors: {},
      tool: { reason: 'Presets are applied by the wiring of a server’s or project’s life cycle' },
      cli: true,
      emits: ['presetApplied'],
      example: { scopeId: 'server:s-1', object: 'server:s-1', preset: 'public', previousPreset: 'standard' },
    },
    spendLimit: {
      ...reads,
      ...offeredAs('Checked spend limit', 'Checking spend limit'),
      description: 'Tell how much an actor may spend of an object’s credits in a month.',
      input: z.object({ scopeId, actorId, object }),
      output: SpendLimitResult,
      errors: {},
      example: { scopeId: 'server:s-1', actorId: 'a-1', object: 'server:s-1' },
    },
  },
  events: {
    granted: { description: 'A relation was granted, or its context changed.', topic, payload: Grant },
    revoked: { description: 'One or more grants were taken back.', topic, payload: Revoked },
    batchRevoked: { description: 'Grants were taken back in bulk.', topic, payload: BatchRevoked },
    presetApplied: { description: 'A starter preset was applied.', topic, payload: PresetApplied },
  },
})
