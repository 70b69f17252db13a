import { notAllowed } from '../server/endpoint.ts'

/** For what only the service's own jobs send: no person may. */
export function feedOnly(): never {
  throw notAllowed()
}
