import { ask as contract } from '#modules/ask/contract.ts'
import type { Ask } from '#modules/ask/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import { openItem, settleItem } from './inbox.ts'
import { mayInScope, maySpeak } from './scopes.ts'

export const asks = recordsOf(contract, 'Ask', {
  tells: ({ placeId, alsoIn }) => ({ secondPlaceId: alsoIn ?? placeId }),
  // Who is asked answers also where they only read, as long as they are there.
  may: ({ store, userId }, { placeId, alsoIn, askedOf }, right) => {
    const may = (place: string) =>
      askedOf === userId && right === 'write' ? maySpeak(store, userId, place) : mayInScope(store, userId, place, right)
    return [placeId, alsoIn].some(place => place && may(place))
  },
})

type NewAsk = Pick<Ask, 'askedBy' | 'placeId' | 'request' | 'options'> & Partial<Ask>
type Hear = (change: Change, answered: Ask) => void

/** Hear the answers to questions, each those of one kind of asker. */
const hearers = new Map<string, Hear>()
export const whenAnswered = (kind: string, hear: Hear) => void hearers.set(kind, hear)

/** Puts a question to a person, or to whoever is in the place. */
export function putAsk(change: Change, wanted: NewAsk): Ask {
  const made = asks.make(change, wanted, 'asked')
  const { id, askedOf: userId, placeId, title = made.request } = made
  if (userId) openItem(change, { userId, key: `ask:${id}`, kind: 'ask', title, placeId, thingId: id, at: change.now })
  return made
}

/** Takes away what a thread asked that is gone, with the answers. */
export function dropAsksOf(change: Change, threadId: string) {
  const { store, publish, now: at } = change
  for (const known of asks.rows(store).values()) {
    const { id, placeId, alsoIn, askedBy, askedOf, key } = known
    if (askedBy.id !== threadId) continue
    asks.drop(store, known)
    publish(contract, 'erased', { id, placeId, secondPlaceId: alsoIn ?? placeId, askedOf, key })
    if (askedOf) settleItem(change, { userId: askedOf, key: `ask:${id}`, at })
  }
}

/** Answers or withdraws it, and takes it off the list of the person whom it was put to. */
export function closeAsk(change: Change, known: Ask, fields: Partial<Ask>, event: 'answered' | 'withdrawn'): Ask {
  const closed = asks.change(change, known, { ...fields, state: event }, event)
  if (known.askedOf) settleItem(change, { userId: known.askedOf, key: `ask:${known.id}`, at: change.now })
  if (event === 'answered') hearers.get(known.askedBy.kind)?.(change, closed)
  return closed
}
