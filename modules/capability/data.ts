import { z } from '#core/zod.ts'
import { count, dateTime, trimmedText } from '../fields.ts'

const matching = (max: number, form: RegExp) => z.string().check(z.trim(), z.maxLength(max), z.regex(form))

export const scopeId = trimmedText(200).describe('Where the grant lives, such as `server:s-1`')
/** Whose rights are asked about. */
export const actorId = trimmedText(200)
export const object = matching(240, /^[a-z][a-z0-9_]*:[^#\s]+$/).describe('A type and an id, such as `channel:c-1`')
export const relation = matching(100, /^[a-z][a-z0-9_]*$/)
export const subject = matching(300, /^[a-z][a-z0-9_]*:[^#\s]+(?:#[a-z][a-z0-9_]*)?$/).describe(
  'One party, such as `user:a-1`, or everyone who holds a relation, such as `server:s-1#member`',
)
export const preset = z.enum(['standard', 'public', 'business', 'project_standard', 'project_public'])
const somebody = z.string().min(1)

export const GrantContext = z.object({
  monthlyLimitMicros: count.optional().describe('The most the subject may spend in a month, in millionths of a dollar'),
})

/** Says that a subject holds a relation on an object. */
export type Grant = z.output<typeof Grant>
export const Grant = z.object({
  scopeId,
  object,
  relation,
  subject,
  grantedBy: somebody,
  grantedAt: dateTime,
  context: GrantContext.optional(),
})

export const Revoked = z.object({
  scopeId,
  object,
  relation,
  subject: subject.optional().describe('Absent when every subject’s grant went'),
  removed: count.describe('How many grants went'),
  revokedBy: somebody,
  revokedAt: dateTime,
})

export const BatchRevoked = z.object({
  scopeId,
  objects: z.array(object).optional(),
  subject: subject.optional(),
  removed: count,
  revokedBy: somebody,
  revokedAt: dateTime,
})

export const CheckResult = z.object({ allowed: z.boolean(), actorId, object, relation })

export const CheckManyResult = z.object({
  actorId,
  object,
  allowed: z.array(relation).describe('Those of the asked relations that the actor holds'),
})

export const PresetApplied = z.object({
  scopeId,
  object,
  preset,
  previousPreset: preset.optional(),
  granted: count,
  revoked: count,
  appliedBy: somebody,
  appliedAt: dateTime,
})

export const SpendLimitResult = z.object({
  allowed: z.boolean().describe('Whether the actor may spend at all'),
  unlimited: z.boolean(),
  monthlyLimitMicros: count.optional(),
})
