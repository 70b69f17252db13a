import { z } from '#core/zod.ts'
import { dateTime, filledText, id, trimmedText } from '../fields.ts'
import { Repository } from '../git-host/data.ts'

export const pullRequestStates = ['open', 'merged', 'closed'] as const
export const title = trimmedText(256)
export const Checks = z.enum(['unknown', 'running', 'passed', 'failed'])

/** What the host says of a pull request at any moment. */
const standing = {
  state: z.enum(pullRequestStates),
  headSha: id.describe('The commit at its head'),
  checks: Checks,
  failedChecks: z.array(filledText(200)).max(20).optional(),
  conflicted: z.boolean().optional(),
  autoMerge: z.boolean().optional().describe('The host will merge it by itself'),
  approved: z.boolean().optional(),
  author: z.string().optional().describe('Who wrote it on the host'),
  title,
  mergedAt: dateTime.optional(),
}

export type PullRequest = z.output<typeof PullRequest>
export const PullRequest = z.object({
  id: z.string(),
  placeId: z.string(),
  threadId: z.string().describe('The thread that opened it'),
  repository: Repository,
  number: z.int().min(1),
  branch: id,
  base: id.describe('The branch that it merges into'),
  url: id,
  ...standing,
  round: z.int().min(1).describe('Each push after the first begins a new one'),
  openedBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

/** One complete reading from the host. */
export type Reading = z.output<typeof Reading>
export const Reading = z.object({ ...standing, readAt: dateTime })

export const ChangeKind = z.enum([
  'pushed',
  'checksChanged',
  'conflictsChanged',
  'autoMergeChanged',
  'approvedChanged',
  'merged',
  'closed',
  'reopened',
])
