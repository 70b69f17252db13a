import { safeRecord, z } from '#core/zod.ts'
import { filledText, id, textUpTo, trimmedText } from '../fields.ts'

const name = filledText(200)

const TemplateInstruction = z.object({
  title: name,
  text: z.string().min(1),
  position: z.number().describe('Its place among the instructions'),
})

const TemplateRepeat = z.object({
  every: z.enum(['once', 'hour', 'day', 'weekdays', 'week', 'minutes', 'cron']),
  time: z
    .string()
    .regex(/^([01]\d|2[0-3]):[0-5]\d$/)
    .describe('From 00:00 to 23:59'),
  timeZone: filledText(64),
  date: z
    .string()
    .regex(/^\d{4}-\d{2}-\d{2}$/)
    .optional(),
  weekday: z.int().min(0).max(6).optional(),
  intervalMinutes: z.int().min(5).max(720).optional(),
  cron: trimmedText(100).optional(),
})

const TemplateTrigger = z.object({
  kind: z.enum(['schedule', 'change', 'check', 'github']),
  name: trimmedText(120).optional(),
  what: trimmedText(4000).describe('What to do when it fires'),
  postsIn: id.optional().describe('Where it posts'),
  target: z.object({ kind: filledText(40), id }).optional(),
  source: z.object({ kind: filledText(40), key: filledText(300) }).optional(),
  repeat: TemplateRepeat.optional(),
  proposed: z.boolean().optional().describe('It starts as a proposal'),
})

const TemplateEnvironment = z.object({
  name: trimmedText(200),
  setup: textUpTo(50_000).default('').describe('The setup script'),
  packages: z.array(name).default([]),
  variables: safeRecord(name, z.string()).default({}),
  secrets: z.array(name).default([]).describe('Names only'),
  allow: z.array(name).optional().describe('The hosts it may reach. Absent means any'),
})

const TemplateModel = z.object({
  step: z.enum(['write', 'coordinator']).describe('What a thread works on, or what the project’s coordinator runs on'),
  model: z.string().regex(/^[\w.-]+\/[\w.:-]+$/),
  effort: z.enum(['low', 'medium', 'high']).optional(),
})

/** What a new project can start with. It never holds a secret's value. */
export const TemplateSetup = z.object({
  instructions: z.array(TemplateInstruction).default([]),
  triggers: z.array(TemplateTrigger).default([]),
  environments: z.array(TemplateEnvironment).default([]),
  models: z.array(TemplateModel).default([]),
})
