import { wallet } from '#modules/wallet/contract.ts'
import type { Usage } from '#modules/wallet/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import { mayInScope } from './scopes.ts'

/** What each step on a model used. Everybody sees their own, wherever it was. */
export const usages = recordsOf(wallet, 'Usage', {
  by: ['stepId'],
  may: (who, { userId, projectId = '' }, right) =>
    userId === who.userId || mayInScope(who.store, who.userId, projectId, right),
})

/** Keeps what a step used, once. */
export const recordUsage = (change: Change, step: Omit<Usage, 'recordedAt'>): Usage =>
  usages.rows(change.store).get(step.stepId) ?? usages.make(change, { ...step, recordedAt: change.now }, 'recorded')
