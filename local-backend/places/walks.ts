import { screen as contract } from '#modules/screen/contract.ts'
import type { Call, Walk } from '#modules/screen/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import { timeAfter } from '../server/fields.ts'
import type { Store } from '../server/store.ts'

/** A walk goes on for so long after each answer of the page. */
const WALK_MS = 5 * 60_000

/** The walks on which bots lead people around their own screens. */
export const walks = recordsOf(contract, 'Walk', {
  may: ({ userId }, { personId, botId }) => userId === personId || userId === botId,
})
export const screenCalls = (store: Store) => store.table<Call>('screenCalls')

type NewWalk = Pick<Walk, 'placeId' | 'botId' | 'personId' | 'askId' | 'show'>

export const beginWalk = (change: Change, wanted: NewWalk): Walk =>
  walks.make(change, { ...wanted, steps: 0, endsAt: timeAfter(change.now, WALK_MS) }, 'led')

export function moveWalk(change: Change, known: Walk, state: Walk['state']): Walk {
  const { store, now, publish } = change
  const endsAt = state === 'live' ? timeAfter(now, WALK_MS) : known.endsAt
  const walk = { ...known, state, endsAt, updatedAt: now }
  walks.rows(store).put(walk.id, walk)
  // The page gives up what it was doing, and never answers.
  for (const call of screenCalls(store).values()) {
    if (call.walkId === walk.id && call.state === 'waiting') {
      screenCalls(store).put(call.id, { ...call, state: 'expired' })
    }
  }
  publish(contract, 'moved', { ...walk, from: known.state })
  return walk
}

/** Asks the person's page to read, act or suggest. */
export function askPage(change: Change, walk: Walk, wanted: Pick<Call, 'kind' | 'input'>): Call {
  const { store, now, newId, publish } = change
  const call: Call = { ...wanted, id: newId(), walkId: walk.id, state: 'waiting', createdAt: now }
  screenCalls(store).put(call.id, call)
  publish(contract, 'asked', { ...call, personId: walk.personId })
  return call
}

/** Takes the page's answer in. */
export function finishCall(change: Change, walk: Walk, known: Call, answer: Pick<Call, 'state' | 'result'>): Call {
  const { store, now, publish } = change
  const call = { ...known, ...answer }
  screenCalls(store).put(call.id, call)
  publish(contract, 'finished', { ...call, personId: walk.personId })
  walks.change(change, walk, { steps: walk.steps + 1, endsAt: timeAfter(now, WALK_MS) }, 'stepped')
  return call
}
