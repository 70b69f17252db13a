import { z } from '#core/zod.ts'
import { count, dateTime, id, textUpTo, trimmedText } from '../fields.ts'

const line = z.int().min(1)

/** A finding as it is reported. It gets its number in the round. */
export const ReportedFinding = z.object({
  size: z.enum(['small', 'design']).describe('`design` needs a decision'),
  text: trimmedText(2000),
  severity: z.enum(['critical', 'high', 'medium', 'low']).optional(),
  category: trimmedText(64).optional(),
  path: trimmedText(400).optional().describe('The file'),
  startLine: line.optional(),
  endLine: line.optional(),
  suggestionCode: textUpTo(4000).optional().describe('What could stand in its place'),
})

export const Finding = ReportedFinding.extend({ number: z.int().min(1) })

export const RoundCounts = z.object({ critical: count, high: count, medium: count, low: count })

/** Which threads and people a review concerns. */
const parties = {
  placeId: z.string(),
  threadId: z.string().describe('The thread that wrote the code'),
  reviewThreadId: z.string().describe('The thread that reads it, in every round'),
  pullRequestId: z.string(),
  number: z.int().min(1).describe('The pull request’s number on its host'),
  requestedBy: z.string().describe('The person for whom both threads act'),
}

export type Review = z.output<typeof Review>
export const Review = z.object({ id: z.string(), ...parties, createdAt: dateTime })

export type Round = z.output<typeof Round>
export const Round = z.object({
  id: z.string().describe('Made of the review’s id and the round'),
  ...parties,
  round: z.int().min(1),
  headSha: id.describe('The head that was read. A pass counts while it is still the head'),
  outcome: z.enum(['passed', 'findings']),
  findings: z.array(Finding),
  summary: textUpTo(4000).optional(),
  counts: RoundCounts.optional(),
  reportedAt: dateTime,
})

export const ReviewView = z.object({ review: Review, rounds: z.array(Round) })
