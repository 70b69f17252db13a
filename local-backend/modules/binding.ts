import { binding } from '#modules/binding/contract.ts'
import { attachedTo, bindings, checkThing, placesAround } from '../places/bindings.ts'
import { seesScope } from '../places/scopes.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'

export const bindingModule = defineHandlers(binding, {
  attach(attachment, context) {
    const { userId, now, refuse } = context
    checkPlace(context, attachment.placeId)
    if (bindings.getIfAny(attachment, context)) throw refuse('ALREADY_ATTACHED')
    checkThing(context, attachment)
    return bindings.make(context, { ...attachment, attachedBy: userId, attachedAt: now })
  },

  detach(attachment, context) {
    const { store, userId, now, refuse, emit } = context
    const known = bindings.getIfAny(attachment, context)
    if (!known) throw refuse('NOT_ATTACHED')
    bindings.rows(store).remove([known.placeId, known.kind, known.thingId].join(' '))
    const detached = { ...known, detachedBy: userId, detachedAt: now }
    emit('detached', detached)
    return detached
  },

  promote(attachment, context) {
    const known = bindings.getIfAny(attachment, context)
    if (!known) throw context.refuse('NOT_ATTACHED')
    const [last] = attachedTo(context.store, known.placeId, known.kind)
    return last === known ? known : bindings.change(context, known, { attachedAt: context.now })
  },

  list: bindings.list,

  resolve({ kind, placeId }, context) {
    checkPlace(context, placeId)
    const all = placesAround(context.store, placeId).flatMap(place => attachedTo(context.store, place, kind))
    return all[0] ?? null
  },

  inherited({ kind, placeId }, context) {
    checkPlace(context, placeId)
    const places = placesAround(context.store, placeId).reverse()
    const all = places.flatMap(place => attachedTo(context.store, place, kind))
    return all.filter((row, index) => all.findIndex(({ thingId }) => thingId === row.thingId) === index)
  },

  places: bindings.list,
})

function checkPlace({ store, userId, refuse }: Caller<'UNKNOWN_PLACE'>, placeId: string) {
  if (!seesScope(store, userId, placeId)) throw refuse('UNKNOWN_PLACE')
}
