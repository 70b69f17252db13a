import type { channel } from '#modules/channel/contract.ts'
import type { Pin } from '#modules/channel/data.ts'
import { messagePlaces, messagesIn, say } from '../places/messages.ts'
import { moderates } from '../places/places.ts'
import type { Handlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { placeFor } from './place-access.ts'

const pins = (store: Store, placeId: string) => store.table<Pin>(`pins ${placeId}`)

export const pinHandlers: Pick<Handlers<typeof channel>, 'pin' | 'pins'> = {
  pin({ messageId, placeId, pinned }, context) {
    const { store, userId, refuse, emit } = context
    const place = placeFor(context, placeId ?? messagePlaces(store).get(messageId) ?? '')
    const stored = messagesIn(store, place.id).get(messageId)
    if (!stored || stored.removed) throw refuse('NOT_FOUND')
    if ('channel' in place && !moderates(store, userId, place)) throw refuse('NOT_ALLOWED')

    const table = pins(store, place.id)
    const was = table.get(messageId) !== undefined
    const state = pinned ?? !was
    if (state === was) return { pinned: state }
    if (state) {
      table.put(messageId, { placeId: place.id, messageId, by: userId })
      say(context, place, userId, { kind: 'pinned', text: '', replyTo: messageId })
    } else {
      table.remove(messageId)
    }
    emit('pinned', { placeId: place.id, messageId, pinned: state })
    return { pinned: state }
  },

  pins({ placeId }, context) {
    const { store } = context
    placeFor(context, placeId)
    const all = [...pins(store, placeId).values()]
    return { items: all.filter(({ messageId }) => !messagesIn(store, placeId).get(messageId)?.removed) }
  },
}
