import type { StatesSpec } from '#core/contract.ts'
import type { AnyCaller, Caller } from './handlers.ts'

/** Refuses when the command's move doesn't start from a record's state. */
export function checkMove(context: AnyCaller & Caller<'MOVE_NOT_ALLOWED'>, { moves }: StatesSpec, state: string) {
  if (!moves[context.spec.move ?? '']?.from.includes(state)) throw context.refuse('MOVE_NOT_ALLOWED')
}
