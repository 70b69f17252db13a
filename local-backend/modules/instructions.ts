import { instructions as contract } from '#modules/instructions/contract.ts'
import type { Instruction } from '#modules/instructions/data.ts'
import { bindings } from '../places/bindings.ts'
import { mayInScope, type Right } from '../places/scopes.ts'
import { recordsOf } from '../records/records.ts'
import { defineHandlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

export const instructions = recordsOf(contract, 'Instruction', {
  newestBy: 'updatedAt',
  // Who may change a place may change what holds there.
  may: ({ store, userId }, { id, createdBy }, right) =>
    (createdBy ?? userId) === userId || (id !== undefined && mayWhereAttached(store, userId, id, right)),
})

export const instructionsModule = defineHandlers(contract, {
  create: instructions.create(({ position = 0 }: Partial<Instruction>) => ({ position })),
  update: instructions.update(),
  get: instructions.get,
  list: (_, context) => instructions.list({ createdBy: context.userId }, context),
  remove: instructions.remove,
})

const mayWhereAttached = (store: Store, userId: string, id: string, right: Right) =>
  [...bindings.rows(store).values()].some(
    ({ kind, thingId, placeId }) =>
      kind === 'instructions' && thingId === id && mayInScope(store, userId, placeId, right),
  )
