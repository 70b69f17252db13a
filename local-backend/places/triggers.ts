import { trigger as contract } from '#modules/trigger/contract.ts'
import { areAllPaused, type Trigger } from '#modules/trigger/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { serverOf } from './bots.ts'
import { bareId, channels, isOpen, servers } from './places.ts'

export const triggers = recordsOf(contract, 'Trigger')
export const firings = recordsOf(contract, 'Firing')

/** In a paused or archived project nobody works. */
export const isPaused = (store: Store, projectId: string): boolean =>
  isArchived(store, projectId) ||
  areAllPaused([...triggers.rows(store).values()].filter(({ placeId }) => placeId === projectId))

/** Whether a place was put away by itself, or with its server. Bots' routines belong to channels and whole servers. */
export function isArchived(store: Store, placeId: string): boolean {
  const serverId = serverOf(store, placeId)
  if (serverId === undefined) return false
  return channels(store, serverId).get(bareId(placeId))?.archived === true || !isOpen(servers(store).get(serverId))
}

/** Takes a trigger away, with what is noted of its runs. */
export function removeTrigger({ store, now, publish }: Change, known: Trigger, removedBy: string) {
  const { id, placeId } = known
  triggers.drop(store, known)
  for (const firing of firings.rows(store).values()) if (firing.triggerId === id) firings.drop(store, firing)
  const removed = { id, placeId, removedBy, removedAt: now }
  publish(contract, 'removed', removed)
  return removed
}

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
