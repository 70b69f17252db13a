import { instructions as contract } from '#modules/instructions/contract.ts'
import type { Instruction } from '#modules/instructions/data.ts'
import { guardAttaching, placesOfThing } from '../places/bindings.ts'
import { mayInScope } from '../places/scopes.ts'
import { recordsOf } from '../records/records.ts'
import { notAllowed, Refusal } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'

const KIND = 'instructions'

/** Until an instruction holds somewhere it is its writer's. Then it belongs to those who may change all these places. */
export const instructions = recordsOf(contract, 'Instruction', {
  newestBy: 'updatedAt',
  may({ store, userId }, { id = '', createdBy }, right) {
    const places = placesOfThing(store, KIND, id)
    if (places.length === 0) return createdBy === userId
    const may = (place: string) => mayInScope(store, userId, place, right)
    return right === 'read' ? places.some(may) : places.every(may)
  },
})

guardAttaching(KIND, (context, id) => {
  const known = instructions.rows(context.store).get(id)
  if (known) instructions.check(known, context)
  // Else an editor of one place could take it out of the others' hands.
  if (known && known.createdBy !== context.userId) throw notAllowed()
})

/** Every session of a place reads all of it. */
const MAX_TEXT = 1_000_000

function readable(text = '') {
  if (text.length > MAX_TEXT) throw new Refusal(413, 'TOO_LARGE', 'These instructions are too long')
  return {}
}

export const instructionsModule = defineHandlers(contract, {
  create: instructions.create(({ text, position = 0 }: Partial<Instruction>) => ({ ...readable(text), position })),
  update: instructions.update(({ text }: Partial<Instruction>) => readable(text)),
  get: instructions.get,
  list: (_, context) => instructions.list({ createdBy: context.userId }, context),
  remove: instructions.remove,
})
