import type { ops } from '#modules/ops/contract.ts'
import { accounts } from '../people/accounts.ts'
import { closeSessions } from '../people/sessions.ts'
import { joinPauses } from '../places/invites.ts'
import { pauseJoins, recordOperation, serverOverrides } from '../places/operations.ts'
import { servers } from '../places/places.ts'
import { openReports, reportedPerson } from '../places/reports.ts'
import { addCredits, dollarsOf } from '../places/wallets.ts'
import { FOREVER, timeAfter } from '../server/fields.ts'
import type { Handlers, Module } from '../server/handlers.ts'
import { moderationModule } from './moderation.ts'
import { checkOperator } from './operator-access.ts'
import { serverModule } from './server.ts'

type Support = Handlers<typeof ops>['supportAction']
type Input = Parameters<Support>[0]
type Context = Parameters<Support>[1]
type Deed = { readonly summary: string; readonly fromValue: string; readonly toValue: string }

const DOLLAR = 1_000_000
const MINUTE_MS = 60_000

/** Helps a person or a server. Where another module knows the rules, it does the work. */
export const supportAction: Support = (input, context) => {
  checkOperator(context)
  const { action, targetId, reason } = input
  const target = action.includes('Server')
    ? servers(context.store).get(targetId)
    : accounts(context.store).get(targetId)
  if (!target) throw context.refuse('NOT_FOUND')
  const deed = ACTIONS[action](input, context)
  const audit = recordOperation(context, { category: 'support', targetKey: targetId, ...deed, reason })
  return { ok: true, action, targetId, summary: deed.summary, audit }
}

const ACTIONS: Record<Input['action'], (input: Input, context: Context) => Deed> = {
  banUser({ targetId: userId, reason }, context) {
    ask(moderationModule, 'banAccount', { userId, emailHashes: [], reason }, context)
    const { store } = context
    for (const { id, ownerId } of servers(store).values()) {
      if (ownerId === userId && joinPauses(store).get(id) !== FOREVER) pauseJoins(context, id, true)
    }
    for (const report of openReports(store)) {
      const handled = { reportId: report.id, action: 'banned_account' }
      if (reportedPerson(store, report) === userId) ask(moderationModule, 'handleOperatorReport', handled, context)
    }
    return { summary: 'Banned an account', fromValue: 'active', toValue: 'banned' }
  },

  restoreUser({ targetId: userId, reason }, context) {
    const { store } = context
    const { bannedAt } = accounts(store).get(userId) ?? {}
    ask(moderationModule, 'unbanAccount', { userId, reason }, context)
    // What the ban closed opens again. No two changes have the same time.
    for (const { serverId, joinsPaused, updatedAt } of serverOverrides(store).values()) {
      if (joinsPaused && updatedAt === bannedAt) pauseJoins(context, serverId, false)
    }
    return { summary: 'Restored an account', fromValue: 'banned', toValue: 'active' }
  },

  closeServer({ targetId: id, reason }, context) {
    ask(serverModule, 'close', { id, reason }, context)
    return { summary: 'Closed a server', fromValue: 'open', toValue: 'closed' }
  },

  reopenServer({ targetId: id, reason }, context) {
    ask(serverModule, 'reopen', { id, reason }, context)
    return { summary: 'Reopened a server', fromValue: 'closed', toValue: 'open' }
  },

  grantCredits({ targetId: walletId, amountUsd }, context) {
    if (amountUsd === undefined) throw context.refuse('INVALID_ACTION')
    const micros = Math.round(amountUsd * DOLLAR)
    addCredits(context, { eventId: context.newId(), walletId, by: context.userId, micros, how: 'bought' })
    return { summary: `Granted ${dollarsOf(micros)} of credits`, fromValue: '', toValue: `+${dollarsOf(micros)}` }
  },

  revokeSessions({ targetId }, { store }) {
    closeSessions(store, targetId)
    return { summary: 'Signed an account out everywhere', fromValue: 'signed in', toValue: 'signed out' }
  },

  transferServerOwner({ targetId: id, nextOwnerId: to }, context) {
    const { store, userId: by, now: at } = context
    const known = servers(store).get(id)
    if (!known || !to || to === known.ownerId) throw context.refuse('INVALID_ACTION')
    // As if the owner had offered it and the next one had said yes.
    servers(store).put(id, { ...known, transfer: { to, by, at, expiresAt: timeAfter(at, MINUTE_MS) } })
    ask(serverModule, 'answerOwnership', { id, accept: true }, { ...context, userId: to })
    return { summary: 'Gave a server to another owner', fromValue: known.ownerId, toValue: to }
  },
}

/** Lets another module do it. What it refuses doesn't fit the action. */
function ask({ contract, handlers }: Module, command: string, input: object, context: Context) {
  const asked = {
    ...context,
    refuse: () => context.refuse('INVALID_ACTION'),
    emit: (event: string, payload: unknown) => context.publish(contract, event, payload),
  }
  handlers[command]?.(input as never, asked as never) // a module's handlers take any input of their contract
}
