import { wallet } from '#modules/wallet/contract.ts'
import type { Usage } from '#modules/wallet/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

/** What each step on a model used, by its id. */
export const usages = (store: Store) => store.table<Usage>('usages')

/** Keeps what a step used, once. */
export function recordUsage({ store, now, publish }: Change, step: Omit<Usage, 'recordedAt'>): Usage {
  const known = usages(store).get(step.stepId)
  if (known) return known
  const usage = { ...step, recordedAt: now }
  usages(store).put(step.stepId, usage)
  publish(wallet, 'recorded', usage)
  return usage
}
