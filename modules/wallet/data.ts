import { z } from '#core/zod.ts'
import { count, dateTime, id } from '../fields.ts'

/** What one step on a model used. */
export const Amounts = z.object({
  inputTokens: count,
  outputTokens: count,
  totalTokens: count,
  cachedInputTokens: count.optional(),
  reasoningTokens: count.optional(),
  // A text, so that the decimal reaches the screen as it was reported.
  cost: z
    .string()
    .optional()
    .describe('What the step cost in US dollars, as the maker or gateway reports it, such as "0.0000616"'),
})

export const Step = z.object({
  stepId: id.describe('The step’s own id. A step that is sent twice has the same id, so it counts once'),
  userId: id.describe('The person or bot the run acted for. The record is kept under them'),
  projectId: id.describe('The project the run was in'),
  placeId: id,
  sessionId: z.string().optional().describe('The session or thread that ran the step'),
  model: z.string(),
  amounts: Amounts,
  at: dateTime.describe('When the step finished'),
})

export type Usage = z.output<typeof Usage>
export const Usage = Step.extend({ recordedAt: dateTime.describe('When the Wallet first took the step in') })
