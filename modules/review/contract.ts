import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id } from '../fields.ts'
import { offeredAs, offeredOnApproval, onlyBackend } from '../offered.ts'
import { Finding, ReportedFinding, Review, ReviewView, Round, RoundCounts } from './data.ts'

const ByPullRequest = z.object({ pullRequestId: id })

const notFound = { NOT_FOUND: { status: 404, message: 'No review for this pull request' } }

const writing = { effect: 'write', capability: 'review.write' } as const
const example = { pullRequestId: 'pr-1' }
const topic = 'reviews:{pullRequestId}'

export const review = defineContract({
  name: 'review',
  description: 'The reviews of pull requests, in rounds, each by a thread that didn’t write the code.',
  data: { Finding, RoundCounts, Review, Round, ReviewView },
  requestIds: { keepHours: 24 },
  commands: {
    begin: {
      ...writing,
      description: 'Record that a review thread has taken up a pull request. Asking again answers the first record.',
      consequence: onlyBackend,
      input: z.object({
        threadId: id,
        reviewThreadId: id,
        placeId: id,
        pullRequestId: id,
        requestedBy: id,
        number: z.int().min(1),
      }),
      output: Review,
      errors: {},
      tool: {
        reason:
          'The wiring starts a review when a pull request opens. A thread saying it was reviewed would be taking its own word',
      },
      cli: { reason: 'The wiring starts a review' },
      emits: ['begun'],
      example: {
        ...example,
        threadId: 'th-1',
        reviewThreadId: 'th-2',
        placeId: 'project-1',
        requestedBy: 'a-1',
        number: 42,
      },
    },
    report: {
      ...writing,
      description:
        'Report what a round found on the head that was read. No findings mean that it passed. The same round again answers the first report.',
      consequence: null,
      input: ByPullRequest.extend({ headSha: id, findings: z.array(ReportedFinding).max(50) }),
      output: Round,
      errors: {
        ...notFound,
        NOT_THE_REVIEWER: { status: 403, message: 'Only the review thread of this pull request reports a round' },
        STALE_ROUND: {
          status: 409,
          message: 'The pull request has moved on from that head. Read the new one and report that round',
        },
        PULL_REQUEST_UNKNOWN: { status: 409, message: 'The pull request couldn’t be read' },
      },
      tool: { needsApproval: false, did: 'Reported a review round', doing: 'Reporting a review round' },
      cli: { reason: 'Only the review thread’s own session reports a round' },
      emits: ['reported'],
      example: { ...example, headSha: '9f2c1e7', findings: [] },
    },
    get: {
      ...offeredAs('Looked at a review', 'Looking at a review'),
      description: 'Show a pull request’s review with every round.',
      effect: 'read',
      input: ByPullRequest,
      output: ReviewView,
      errors: notFound,
      capability: 'review.read',
      example,
    },
    remove: {
      ...offeredOnApproval('Removed a review', 'Removing a review'),
      ...writing,
      description: 'Remove a review with its rounds.',
      consequence: 'Removes this review',
      effect: 'destructive',
      input: ByPullRequest,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example,
    },
  },
  events: {
    removed: { description: 'A review was removed.', topic, payload: z.object({ pullRequestId: z.string() }) },
    begun: { description: 'A review thread took up a pull request.', topic, payload: Review },
    reported: { description: 'A round was reported.', topic, payload: Round },
  },
})
