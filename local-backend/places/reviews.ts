import { review } from '#modules/review/contract.ts'
import { recordsOf } from '../records/records.ts'
import { letFollow } from '../records/topic-readers.ts'
import { pullRequests } from './pull-requests.ts'
import { mayInScope } from './scopes.ts'

export const reviews = recordsOf(review, 'Review', { by: ['pullRequestId'] })
export const rounds = recordsOf(review, 'Round', { newestBy: 'reportedAt' })

// Also before there is a review, so that its beginning is heard.
letFollow('reviews:{id}', (store, userId, id) => {
  const known = pullRequests.rows(store).get(id)
  return known !== undefined && mayInScope(store, userId, known.placeId, 'read')
})
