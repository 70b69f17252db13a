import { z } from '#core/zod.ts'
import { dateTime, filledText, id, textUpTo } from '../fields.ts'

export const mirrorStates = ['on', 'paused', 'closed'] as const
export const branchName = filledText(300)
export const commitId = filledText(100)
export const threadId = filledText(200)

export type Pause = z.output<typeof Pause>
export const Pause = z.object({
  reason: z.enum([
    'bothChanged',
    'removedOnOurs',
    'removedOnTheirs',
    'protected',
    'refused',
    'pushTooBig',
    'fileTooBig',
    'repositoryTooBig',
    'connectionGone',
    'unreachable',
  ]),
  detail: textUpTo(1000).optional().describe('What the host said'),
  ours: commitId.optional().describe('Our tip at the pause'),
  theirs: commitId.optional().describe('The other side’s tip at the pause'),
  thread: threadId.optional().describe('The thread that brings the other side’s changes in'),
})

export type Branch = z.output<typeof Branch>
export const Branch = z.object({
  name: branchName,
  state: z.enum(['inStep', 'copying', 'paused']),
  agreed: commitId.optional().describe('The last commit that both sides held'),
  matchedAt: dateTime.optional(),
  pause: Pause.optional(),
})

/** A project's own code and the repository that is kept in step with it. */
export type Mirror = z.output<typeof Mirror>
export const Mirror = z.object({
  id: z.string(),
  placeId: z.string(),
  ours: id.describe('The repository key of the project’s own code'),
  theirs: id.describe('The repository key of the other side'),
  state: z.enum(mirrorStates),
  pause: Pause.optional().describe('Why copying stopped altogether'),
  branches: z.array(Branch),
  tagsRefused: z.array(z.string()).describe('Tags that were refused'),
  matchedAt: dateTime.optional().describe('When every branch last matched'),
  linkedBy: z.string(),
  unlinkedBy: z.string().optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})
