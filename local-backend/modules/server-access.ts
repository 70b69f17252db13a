import type { Server } from '#modules/server/data.ts'
import { members } from '../places/members.ts'
import { isOpen, servers } from '../places/places.ts'
import { mayIn } from '../places/rights.ts'
import { notAllowed, Refusal } from '../server/endpoint.ts'
import type { Caller } from '../server/handlers.ts'

/** An open server that the caller is in. */
export function seenServer({ store, userId, refuse }: Caller, id: string): Server {
  const server = servers(store).get(id)
  if (!server || !members(store, id).get(userId)) throw refuse('NOT_FOUND')
  if (server.closed) throw new Refusal(403, 'SERVER_CLOSED', `${server.name} was closed: ${server.closed.reason}`)
  if (!isOpen(server)) throw refuse('NOT_FOUND')
  return server
}

/** An open server in which the caller has a right. */
export function managedServer(caller: Caller, id: string, right: string): Server {
  const server = seenServer(caller, id)
  if (!mayIn(caller.store, id, caller.userId, right)) throw notAllowed()
  return server
}
