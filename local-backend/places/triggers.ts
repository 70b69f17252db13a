import { trigger as contract } from '#modules/trigger/contract.ts'
import type { Trigger } from '#modules/trigger/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'

export const triggers = recordsOf(contract, 'Trigger')
export const firings = recordsOf(contract, 'Firing')

export function moveTrigger(
  { store, now, publish }: Change,
  known: Trigger,
  state: Trigger['state'],
  fields: Partial<Trigger> = {},
): Trigger {
  const moved = { ...known, reason: undefined, ...fields, state, updatedAt: now }
  triggers.rows(store).put(known.id, moved)
  publish(contract, 'moved', { ...moved, from: known.state })
  return moved
}
