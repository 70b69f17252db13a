import { binding } from '#modules/binding/contract.ts'
import type { Binding } from '#modules/binding/data.ts'
import { projectStore } from '#modules/git-host/project-code.ts'
import { repositoryKey } from '#modules/git-host/repository-key.ts'
import { projectOfPlace } from '#modules/project/place.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import type { AnyCaller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { serverOf } from './bots.ts'
import { codeStores } from './repositories.ts'

export const bindings = recordsOf(binding, 'Binding', { by: ['placeId', 'kind', 'thingId'], newestBy: 'attachedAt' })

type CheckThing = (context: AnyCaller, thingId: string) => void

const rules = new Map<string, CheckThing>()

/**
 * Refuses who may not attach a thing of the kind: the people of the place will use it, and may see and change it. A kind
 * without a rule has nothing here that could be reached.
 */
export const guardAttaching = (kind: string, check: CheckThing) => void rules.set(kind, check)

export const checkThing = (context: AnyCaller, { kind, thingId }: Pick<Binding, 'kind' | 'thingId'>) =>
  rules.get(kind)?.(context, thingId)

/** Where a thing is attached. */
export const placesOfThing = (store: Store, kind: string, thingId: string): string[] =>
  [...bindings.rows(store).values()]
    .filter(row => row.kind === kind && row.thingId === thingId)
    .map(({ placeId }) => placeId)

/** What is attached to a place itself, last attached first. */
export const attachedTo = (store: Store, placeId: string, kind: string): Binding[] =>
  [...bindings.rows(store).values()]
    .filter(row => row.placeId === placeId && row.kind === kind)
    .sort((a, b) => (a.attachedAt < b.attachedAt ? 1 : -1))

/** Lets a project keep its code itself. */
export function keepOwnCode(change: Change, placeId: string, attachedBy: string) {
  const { store, now: attachedAt } = change
  const thingId = repositoryKey(projectStore(placeId))
  codeStores(store).put(placeId, true)
  if (attachedTo(store, placeId, 'repository').some(known => known.thingId === thingId)) return
  bindings.make(change, { kind: 'repository', thingId, placeId, attachedBy, attachedAt }, 'attached')
}

/** A place and the wider ones around it, the narrowest first: a thread, its project, their server. */
export function placesAround(store: Store, placeId: string): string[] {
  const project = projectOfPlace(placeId)
  const server = serverOf(store, project)
  return [...new Set([placeId, project, ...(server ? [`server:${server}`] : [])])]
}
