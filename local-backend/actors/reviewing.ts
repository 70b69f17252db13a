import type { PullRequest } from '#modules/pull-request/data.ts'
import type { Round } from '#modules/review/data.ts'
import { observe, pullRequests } from '../places/pull-requests.ts'
import { reviews, rounds } from '../places/reviews.ts'
import { moveThread, startThread, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { definePlay } from './plays.ts'
import { stepsOf } from './sessions.ts'
import { isHeld, wakeForPullRequest } from './thread-work.ts'

type Reading = { readonly pullRequestId: string; readonly reviewThreadId: string }

/** A review is played too: the first round finds something small, and the next one passes. */
const reading = definePlay(
  'review',
  ({ pullRequestId, reviewThreadId }: Reading) =>
    stepsOf({
      session: reviewThreadId,
      goesOn: ({ store }) => workThreads.rows(store).get(reviewThreadId)?.state === 'working',
      beats: [
        { tool: 'pullRequest.get' },
        { say: 'I read what changed, as far as something without a model reads.' },
        { tool: 'review.report' },
      ],
      last(change) {
        const reader = workThreads.rows(change.store).get(reviewThreadId)
        if (reader) moveThread(change, reader, 'done', { kind: 'thread', id: reviewThreadId })
        report(change, pullRequestId)
      },
    }),
  (store, { reviewThreadId }) => isHeld(store, reviewThreadId),
)

/** Answers false when a review is under way or has read this head already. */
export function askForReview(change: Change, known: PullRequest): boolean {
  const { id: pullRequestId, placeId, threadId, number, title, headSha, openedBy: requestedBy } = known
  const { store } = change
  if (reading.isOn(store, pullRequestId)) return false
  const read = roundsOf(change, pullRequestId).find(round => round.headSha === headSha)
  // The thread may have been busy, or over, when the findings came.
  if (read?.outcome === 'findings') wakeForPullRequest(change, known, 'mend')
  if (read) return false

  const reader = workThreads.rows(store).get(reviews.rows(store).get(pullRequestId)?.reviewThreadId ?? '')
  if (reader) moveThread(change, reader, 'working', { kind: 'person', id: requestedBy })
  const asked = {
    projectId: placeId,
    title: `Review of #${number}: ${title}`.slice(0, 200),
    requestedBy,
    role: 'review',
  }
  const { id: reviewThreadId } = reader ?? startThread(change, asked)
  const parties = { pullRequestId, placeId, threadId, reviewThreadId, number, requestedBy }
  if (!reader) reviews.make(change, parties, 'begun')
  reading.begin(change, pullRequestId, { pullRequestId, reviewThreadId })
  return true
}

function report(change: Change, pullRequestId: string) {
  const { store, now } = change
  const review = reviews.rows(store).get(pullRequestId)
  const known = pullRequests.rows(store).get(pullRequestId)
  if (!review || !known) return
  const round = roundsOf(change, pullRequestId).length + 1
  const findings: Round['findings'] =
    round > 1 ? [] : [{ number: 1, size: 'small', severity: 'low', text: 'The new function has no test yet.' }]
  const outcome = findings.length > 0 ? 'findings' : 'passed'
  const { headSha } = known
  const made = { ...review, id: `${review.id}:${round}`, round, headSha, outcome, findings, reportedAt: now } as const
  rounds.make(change, made, 'reported')
  if (outcome === 'passed') observe(change, known, { approved: true })
  else wakeForPullRequest(change, known, 'mend')
}

const roundsOf = ({ store }: Change, id: string) =>
  [...rounds.rows(store).values()].filter(({ pullRequestId }) => pullRequestId === id)
