import { backgroundMessage as contract } from '#modules/background-message/contract.ts'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import { mayInScope } from './scopes.ts'

/** Their places are the projects of both sides. */
export const backgroundMessages = recordsOf(contract, 'BackgroundMessage', {
  newestBy: 'sentAt',
  may: ({ store, userId }, { fromPlace, toPlace }, right) =>
    [fromPlace, toPlace].some(place => place && mayInScope(store, userId, place, right)),
})

type Sent = Pick<BackgroundMessage, 'from' | 'fromPlace' | 'to' | 'toPlace' | 'text' | 'actedFor'> &
  Partial<BackgroundMessage>

/** One session writes to another. `heldFor` keeps it until a thread that is set aside is back. */
export const sendBetween = (change: Change, sent: Sent): BackgroundMessage =>
  backgroundMessages.make(change, { sentAt: change.now, ...sent }, 'sent')

/** Delivers what was held for a session, oldest first. */
export function releaseMessages(change: Change, placeId: string, to: BackgroundMessage['to']): BackgroundMessage[] {
  const all = [...backgroundMessages.rows(change.store).values()]
  return all

    .filter(known => known.heldFor && known.toPlace === placeId && known.to.kind === to.kind && known.to.id === to.id)
    .map(known => backgroundMessages.change(change, known, { heldFor: undefined }, 'released'))
}
