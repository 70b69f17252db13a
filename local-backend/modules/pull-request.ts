import { pullRequest } from '#modules/pull-request/contract.ts'
import type { PullRequest } from '#modules/pull-request/data.ts'
import { askForReview } from '../actors/reviewing.ts'
import { wakeForPullRequest } from '../actors/thread-work.ts'
import { landChange } from '../places/landed-changes.ts'
import { observe, pullRequests } from '../places/pull-requests.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'
import type { Change } from '../server/change.ts'

export const pullRequestModule = defineHandlers(pullRequest, {
  // Threads are played here, and none of them calls.
  open(_, { refuse }) {
    throw refuse('NOT_A_THREAD')
  },
  bind(_, { refuse }) {
    throw refuse('NOT_A_THREAD')
  },
  observe() {
    throw notAllowed()
  },

  get: pullRequests.get,
  listForPlace: pullRequests.list,
  refresh: pullRequests.get,

  merge({ id, headSha }, context) {
    const known = pullRequests.get({ id }, context)
    if (known.state === 'merged') return known
    checkMove(context, pullRequest.states, known.state)
    const isHeld = known.conflicted || known.checks === 'failed' || (headSha ?? known.headSha) !== known.headSha
    if (isHeld) throw context.refuse('HOST_REFUSED')
    const merged = observe(context, known, { state: 'merged' })
    recordMerge(context, merged)
    wakeForPullRequest(context, merged, 'land')
    return merged
  },

  askReview({ id }, context) {
    const known = pullRequests.get({ id }, context)
    if (known.state !== 'open') throw context.refuse('NOT_OPEN')
    if (askForReview(context, known)) context.emit('reviewAsked', known)
    return known
  },

  remove: pullRequests.remove,
})

function recordMerge(change: Change & { readonly userId: string }, merged: PullRequest) {
  const { placeId, threadId, repository, branch, base, title, headSha: sha, number, url } = merged
  const at = { placeId, threadId, repository: repository.name, branch, base }
  landChange(change, { ...at, title, sha, pullRequestNumber: number, pullRequestUrl: url, landedBy: change.userId })
}
