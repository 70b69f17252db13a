import { moderation } from '#modules/moderation/contract.ts'
import type { AccountBan, OperatorEvent, Report } from '#modules/moderation/data.ts'
import { accounts } from '../people/accounts.ts'
import { closeSessions } from '../people/sessions.ts'
import { saveAccount } from '../places/acquaintances.ts'
import { members } from '../places/members.ts'
import { messagesIn } from '../places/messages.ts'
import { seenPlace, servers } from '../places/places.ts'
import { handlesReports, reports, seesReport } from '../places/reports.ts'
import { notAllowed } from '../server/endpoint.ts'
import { timeAfter } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import type { Store } from '../server/store.ts'
import { checkOperator } from './operator-access.ts'

/** By account. */
const accountBans = (store: Store) => store.table<AccountBan>('accountBans')
const operatorLog = (store: Store) => store.table<OperatorEvent>('operatorLog')

/** How long a message can be reported after it was taken away, since somebody may have been about to. */
const GONE_MS = 3_600_000

export const moderationModule = defineHandlers(moderation, {
  reportMessage({ toOperator, ...about }, context) {
    const { store, userId, now, refuse } = context
    const placeId = about.serverId ? `channel:${about.channelId}` : `dm:${about.channelId}`
    const place = seenPlace(store, userId, placeId)
    // What was said is the backend's to know, also when it was taken away. A reporter's own copy proves nothing.
    const { message: said, removed } = messagesIn(store, placeId).get(about.messageId) ?? {}
    if (!place || !said || (removed && timeAfter(removed.until, GONE_MS) < now)) throw notAllowed()
    const targetUser = said.author.id
    if (targetUser === userId) throw refuse('CANNOT_REPORT_SELF')
    const snapshot = {
      text: said.text,
      authorId: targetUser,
      authorName: said.authorName || targetUser,
      at: said.at,
      files: said.attachments.map(({ name }) => name),
    }
    const serverId = 'channel' in place ? place.channel.serverId : undefined
    const to = addressee(store, { serverId, targetUser, toOperator })
    const report = openReport(context, { ...about, serverId, targetUser, snapshot, to })
    // People who handle a report read what was taken away. The one who reported it doesn't.
    return removed ? { ...report, snapshot: undefined } : report
  },

  reportPerson({ toOperator, ...about }, context) {
    const { store, userId, refuse } = context
    if (!members(store, about.serverId).get(userId)) throw notAllowed()
    if (about.targetUser === userId) throw refuse('CANNOT_REPORT_SELF')
    return openReport(context, { ...about, to: addressee(store, { ...about, toOperator }) })
  },

  listReports({ serverId, state, ...paging }, context) {
    checkModerator(context, serverId)
    const { store, userId, refuse } = context
    const rows = [...reports(store).values()].filter(
      report =>
        report.serverId === serverId &&
        report.to === 'server' &&
        report.state === state &&
        seesReport(store, userId, report),
    )
    const page = newest(`reports ${serverId} ${state}`, rows, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },

  resolveReport({ serverId, reportId, action }, context) {
    checkModerator(context, serverId)
    const { store, userId, refuse } = context
    const report = reports(store).get(reportId)
    if (report?.serverId !== serverId || report.to !== 'server') throw refuse('NOT_FOUND')
    if (report.targetUser === userId) throw refuse('CANNOT_HANDLE_SELF')
    if (report.state === 'done') return report
    return closeReport(context, report, action)
  },

  operatorReports({ state, ...paging }, context) {
    checkOperator(context)
    const rows = [...reports(context.store).values()].filter(
      ({ to, ...report }) => to === 'operator' && report.state === state,
    )
    const page = newest(`operatorReports ${state}`, rows, paging)
    if (!page) throw context.refuse('INVALID_CURSOR')
    return page
  },

  handleOperatorReport({ reportId, action, note }, context) {
    checkOperator(context)
    const { store, refuse } = context
    const report = reports(store).get(reportId)
    if (report?.to !== 'operator') throw refuse('NOT_FOUND')
    if (report.state === 'done') throw refuse('ALREADY_HANDLED')
    const deed = { action: `report_${action}`, target: report.targetUser, reason: note || report.reason }
    logDeed(context, { ...deed, detail: { reportId } })
    return closeReport(context, report, action)
  },

  banAccount({ userId: banned, emailHashes, reason }, context) {
    checkOperator(context)
    const { store, userId, now, refuse, emit } = context
    if (banned === userId) throw refuse('CANNOT_BAN_SELF')
    const account = accounts(store).get(banned)
    if (accountBans(store).get(banned) || account?.bannedAt) throw refuse('ALREADY_BANNED')
    const ban = { userId: banned, emailHashes: [...emailHashes], by: userId, reason, createdAt: now }
    accountBans(store).put(banned, ban)
    // What was open doesn't come back with the account: somebody else may have signed in.
    closeSessions(store, banned)
    if (account) saveAccount(context, { ...account, bannedAt: now, banReason: reason.slice(0, 500) }, 'banUpdated')
    emit('accountBanned', ban)
    logDeed(context, { action: 'ban_account', target: banned, reason })
    return ban
  },

  unbanAccount({ userId: banned, reason }, context) {
    checkOperator(context)
    const { store, refuse, emit } = context
    const account = accounts(store).get(banned)
    if (!accountBans(store).get(banned) && !account?.bannedAt) throw refuse('NOT_BANNED')
    accountBans(store).remove(banned)
    if (account) saveAccount(context, { ...account, bannedAt: undefined, banReason: undefined }, 'banUpdated')
    const result = { userId: banned, unbanned: true }
    emit('accountUnbanned', result)
    logDeed(context, { action: 'unban_account', target: banned, reason })
    return result
  },

  checkAccountBan({ userId, emailHash }, context) {
    checkOperator(context)
    const { store, refuse } = context
    if (!userId && !emailHash) throw refuse('INVALID_QUERY')
    const ban = [...accountBans(store).values()].find(
      known => known.userId === userId || (emailHash && known.emailHashes.includes(emailHash)),
    )
    const account = accounts(store).get(userId ?? '')
    return { banned: ban !== undefined || account?.bannedAt !== undefined, ban }
  },

  logOperatorAction(deed, context) {
    checkOperator(context)
    return logDeed(context, deed)
  },

  operatorLog({ target, ...paging }, context) {
    checkOperator(context)
    const rows = [...operatorLog(context.store).values()].filter(event => !target || event.target === target)
    const page = newest(`operatorLog ${target ?? ''}`, rows, paging)
    if (!page) throw context.refuse('INVALID_CURSOR')
    return page
  },
})

type Opening = Omit<Report, 'id' | 'by' | 'state' | 'createdAt'>
type About = Pick<Opening, 'serverId' | 'targetUser'> & { readonly toOperator?: boolean | undefined }

/** What didn't happen in a server has no moderators, and they don't read what is said of its owner. */
const addressee = (store: Store, { serverId, targetUser, toOperator }: About): Report['to'] =>
  toOperator || !serverId || servers(store).get(serverId)?.ownerId === targetUser ? 'operator' : 'server'

function openReport({ store, userId, now, newId, publish }: Caller<never>, opening: Opening): Report {
  const report: Report = { ...opening, id: newId(), by: userId, state: 'open', createdAt: now }
  reports(store).put(report.id, report)
  publish(moderation, 'reportOpened', report)
  return report
}

function closeReport({ store, userId, now, publish }: Caller<never>, report: Report, action: string): Report {
  const done: Report = { ...report, state: 'done', action, handledBy: userId, handledAt: now }
  reports(store).put(done.id, done)
  publish(moderation, 'reportResolved', done)
  return done
}

function logDeed(
  { store, userId, now, newId, publish }: Caller<never>,
  deed: Omit<OperatorEvent, 'id' | 'by' | 'createdAt'>,
): OperatorEvent {
  const event = { ...deed, id: newId(), by: userId, createdAt: now }
  operatorLog(store).put(event.id, event)
  publish(moderation, 'operatorLogged', event)
  return event
}

type Paging = { readonly cursor?: string | undefined; readonly limit: number }

const newest = <Row extends { readonly id: string; readonly createdAt: string }>(
  list: string,
  rows: Row[],
  paging: Paging,
) => pageOf({ list, rows, keyOf: ({ createdAt, id }) => `${createdAt} ${id}`, newestFirst: true }, paging)

function checkModerator({ store, userId }: Caller<never>, serverId: string) {
  if (!handlesReports(store, userId, serverId)) throw notAllowed()
}
