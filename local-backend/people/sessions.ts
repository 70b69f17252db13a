import { createHash, randomBytes } from 'node:crypto'
import type { Store } from '../server/store.ts'
import { accounts } from './accounts.ts'

/** Whose a token is. Tokens themselves aren't stored. */
const sessions = (store: Store) => store.table<{ readonly userId: string }>('sessions')
const tickets = (store: Store) => store.table<{ readonly userId: string; readonly until: number }>('oneTimeTokens')

const TICKET_MS = 3 * 60_000

export function openSession(store: Store, userId: string): string {
  const token = randomBytes(24).toString('base64url')
  sessions(store).put(keyOf(token), { userId })
  return token
}

/** The signed-in account. Banned and deleted accounts are signed out. */
export function personOf(store: Store, token: string | undefined): string | undefined {
  const session = token && sessions(store).get(keyOf(token))
  const account = session && accounts(store).get(session.userId)
  return account && !account.bannedAt && !account.deletedAt ? account.id : undefined
}

export const closeSession = (store: Store, token: string) => sessions(store).remove(keyOf(token))

const sessionsOf = (store: Store, userId: string) =>
  [...sessions(store).entries()].filter(([, session]) => session.userId === userId)

/** How many sessions somebody has. */
export const openSessions = (store: Store, userId: string) => sessionsOf(store, userId).length

export function closeSessions(store: Store, userId: string) {
  for (const [key] of sessionsOf(store, userId)) sessions(store).remove(key)
}

/** A token that a browser carries back to the application, good for one session. */
export function makeTicket(store: Store, userId: string): string {
  const ticket = randomBytes(24).toString('base64url')
  tickets(store).put(keyOf(ticket), { userId, until: Date.now() + TICKET_MS })
  return ticket
}

export function takeTicket(store: Store, ticket: string): string | undefined {
  const known = tickets(store).get(keyOf(ticket))
  tickets(store).remove(keyOf(ticket))
  return known && known.until > Date.now() ? known.userId : undefined
}

const keyOf = (token: string) => createHash('sha256').update(token).digest('hex')
