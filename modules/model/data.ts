import { z } from '#core/zod.ts'
import { dateTime, id, textUpTo } from '../fields.ts'
import { Amounts } from '../wallet/data.ts'

export const modelId = z
  .string()
  .regex(/^[\w.-]+\/[\w.:-]+$/u, 'Name a model by its gateway id, such as anthropic/claude-sonnet-5.5')
export const modelStep = z
  .enum(['write', 'coordinator'])
  .describe(
    'What the model is set for. Write is the model a thread works on, and coordinator is the model a project’s coordinator runs on',
  )

export type Effort = z.output<typeof Effort>
export const Effort = z.enum(['low', 'medium', 'high']).describe('How hard the model thinks before it answers')
export const KeyProvider = z.enum(['anthropic', 'openai', 'google']).describe('Model key provider')

export type Model = z.output<typeof Model>
export const Model = z.object({
  id: z.string().describe('The gateway’s name for the model as maker and model, such as "anthropic/claude-haiku-5.5"'),
  maker: z.string().describe('Who makes the model, the part of the id before the slash'),
  name: z.string().describe('The name people read'),
  gateway: z.enum(['vercel', 'cloudflare']).describe('Which AI gateway routes requests to this model'),
  contextTokens: z.number().positive().describe('The model’s context window in tokens'),
})

export const Usage = z.object({
  stepId: z.string(),
  placeId: z.string(),
  requestedBy: z.string(),
  model: z.string(),
  amounts: Amounts,
  at: dateTime,
})

/** What one place sets for a step. */
export type StepModel = z.output<typeof StepModel>
export const StepModel = z.object({
  placeId: id,
  step: modelStep,
  model: modelId,
  effort: Effort.optional(),
  setBy: z.string().describe('The person or bot the setting run acted for'),
  setVia: z.string().optional().describe('The session that set it, such as `thread:th-1`'),
  setAt: dateTime,
})

/** The model that holds for a step at a place. */
export type StepRow = z.output<typeof StepRow>
export const StepRow = z.object({
  step: modelStep,
  model: modelId,
  effort: Effort.optional().describe(
    'The effort set with the model, or nothing when none is set: the session then uses low for a coordinator and medium for a thread',
  ),
  provider: z.string().describe('Who makes the model'),
  source: z
    .enum(['here', 'wider', 'default'])
    .describe(
      'here: set at the place asked about. wider: set at a place above it. default: no place sets it, so the starting default holds',
    ),
  setAt: id.nullable().describe('The place that sets it, or null for a default'),
})

export const PlaceRows = z.object({ rows: z.array(StepRow).describe('The model for each step at the place') })

export const Provider = z.object({
  model: modelId,
  provider: z.string(),
  known: z.boolean().describe('Whether the model is a row in the catalog'),
})

export type ModelKeyStatus = z.output<typeof ModelKeyStatus>
export const ModelKeyStatus = z.object({
  provider: KeyProvider,
  hint: textUpTo(8).min(1).describe('The key’s last characters'),
  setAt: dateTime,
})
