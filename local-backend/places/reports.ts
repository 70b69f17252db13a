import type { Report } from '#modules/moderation/data.ts'
import { accounts, operators } from '../people/accounts.ts'
import type { Store } from '../server/store.ts'
import { members, rankOf } from './members.ts'
import { mayIn } from './rights.ts'

export const reports = (store: Store) => store.table<Report>('reports')

/** What waits for those who run the service. */
export const openReports = (store: Store) =>
  [...reports(store).values()].filter(({ to, state }) => to === 'operator' && state === 'open')

/** The person whom a report is about: who made a bot answers for it. */
export const reportedPerson = (store: Store, { targetUser }: Report): string =>
  accounts(store).get(targetUser)?.madeBy ?? targetUser

export const handlesReports = (store: Store, userId: string, serverId: string) =>
  mayIn(store, serverId, userId, 'can_timeout')

/** Nobody reads what was said of themselves, or of who ranks as high. */
export function seesReport(store: Store, userId: string, { to, serverId = '', targetUser }: Report): boolean {
  if (to === 'operator') return operators(store).get(userId) === true
  const rank = (id: string) => rankOf(members(store, serverId).get(id))
  if (targetUser === userId || !handlesReports(store, userId, serverId)) return false
  return rank(targetUser) === 0 || rank(targetUser) < rank(userId)
}
