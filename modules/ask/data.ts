import { z } from '#core/zod.ts'
import { dateTime, filledText, Party, trimmedText } from '../fields.ts'

export const askStates = ['waiting', 'answered', 'withdrawn'] as const

export type Option = z.output<typeof Option>
export const Option = z.object({
  value: filledText(100).describe('What an answer sends. No other option of the ask has it'),
  label: trimmedText(60),
  recommended: z.boolean().optional(),
  group: z
    .enum(['repositories', 'scheduledTasks', 'threads'])
    .optional()
    .describe('The section of a setup card that it belongs to'),
  detail: trimmedText(120).optional(),
  step: trimmedText(40).optional().describe('The step that a press on it runs. It then answers nothing'),
})

export const options = z.array(Option).min(1).max(8)
export const values = z.array(z.string().min(1)).min(1).max(8)

const Answer = z.object({ by: z.string(), values, words: z.string().optional(), at: dateTime })

export type Ask = z.output<typeof Ask>
export const Ask = z.object({
  id: z.string(),
  askedBy: Party,
  placeId: z.string(),
  alsoIn: z.string().optional().describe('The second place that shows it'),
  askedOf: z.string().optional().describe('The person it is put to'),
  askedFor: z.string().optional().describe('The person the asker acts for'),
  key: z.string().optional().describe('Names, under the asker’s project, the thing it waits on'),
  title: z.string().optional(),
  personOnly: z.boolean().optional().describe('Only a person’s own press answers it'),
  multiple: z.boolean().optional().describe('Several options can be picked'),
  setup: z.boolean().optional().describe('A setup card: its answer is every option left on'),
  request: z.string(),
  reason: z.string().optional(),
  options,
  state: z.enum(askStates),
  answer: Answer.optional(),
  outcome: z.string().optional().describe('Why it was withdrawn, in a plain phrase'),
  closedBy: Answer.optional().describe('Who chose the step that made what it waited on'),
  createdAt: dateTime,
  updatedAt: dateTime,
})
