import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, textUpTo, trimmedText } from '../fields.ts'

export const changeStates = ['landed', 'verified', 'attention', 'reverted'] as const

export const title = trimmedText(256)
export const summary = textUpTo(20_000)
export const incidentSummary = trimmedText(2000)
export const IncidentStatus = z.enum(['investigating', 'fixing', 'resolved'])

const path = filledText(1000)
const score = z.number().min(0).max(1).optional()
const point = trimmedText(2000)

export const ChangeFile = z.object({
  path,
  additions: count,
  deletions: count,
  patch: textUpTo(100_000).optional(),
})

export const ChangeFinding = z.object({
  severity: z.enum(['critical', 'high', 'medium', 'low']),
  summary: point,
  path: path.optional(),
  line: z.int().min(1).optional(),
})

/** How a model judged the change after it landed. */
export const ChangeTriage = z.object({
  needsReview: z.boolean().describe('Whether a person should look at it'),
  summary: trimmedText(1000),
  model: filledText(120),
  runtimeBehavior: score,
  sensitiveSurface: score,
  weakensChecks: score,
  blastRadius: z.number().min(0).max(3).optional(),
})

export const ChangeChapter = z.object({ title: trimmedText(200), prose: trimmedText(4000), files: z.array(path) })

export const ChangeReadingGuide = z.object({
  whatLanded: z.array(point).min(1).max(8),
  worthKnowing: z.array(point).max(8),
  chapters: z.array(ChangeChapter).min(1).max(12),
  generatedBy: filledText(200).optional().describe('The model that wrote it'),
})

export const ChangeIncident = z.object({
  claimedBy: id,
  botId: id.optional(),
  chatId: id.optional(),
  status: IncidentStatus,
  summary: incidentSummary,
  updatedAt: dateTime,
})

/** What reached the trunk of a place's repository. */
export type Change = z.output<typeof Change>
export const Change = z.object({
  id: z.string(),
  placeId: z.string(),
  threadId: z.string().optional(),
  repository: id.optional(),
  branch: id,
  base: id.describe('The trunk that it landed on'),
  title,
  summary,
  sha: id,
  parentSha: id.optional(),
  url: z.url().optional(),
  pullRequestNumber: z.int().min(1).optional(),
  pullRequestUrl: z.url().optional(),
  revertSha: id.optional(),
  revertReason: textUpTo(1000).optional(),
  state: z.enum(changeStates),
  files: z.array(ChangeFile),
  additions: count,
  deletions: count,
  findings: z.array(ChangeFinding),
  triage: ChangeTriage.optional(),
  guide: ChangeReadingGuide.optional(),
  incident: ChangeIncident.optional(),
  pulseId: id.optional().describe('The health pulse in which it was verified'),
  landedBy: z.string(),
  revertedBy: z.string().optional(),
  landedAt: dateTime,
  updatedAt: dateTime,
})

export const Gone = z.object({ id: z.string(), placeId: z.string().optional() })
