import { operators } from '../people/accounts.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { Caller } from '../server/handlers.ts'

/** For what only those who run the service may do. */
export function checkOperator({ store, userId }: Pick<Caller, 'store' | 'userId'>) {
  if (!operators(store).get(userId)) throw notAllowed()
}
