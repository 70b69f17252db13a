import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, logDetail, trimmedText, trimmedTextUpTo } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import * as data from './data.ts'

const { AccountBan, AccountUnbanned, BanStatus, MessageSnapshot, OperatorEvent, OperatorEventPage } = data
const { reasonText, Report, ReportPage, ReportReason, ReportState } = data

const note = trimmedTextUpTo(1000).optional()
const pages = paging({ limit: 50, max: 200 })
const emailHash = z.string().min(1)

const noReport = { NOT_FOUND: { status: 404, message: 'No report with this id' } }

const anybody = {
  ...offeredFreely,
  capability: { reason: 'Any signed-in person may report, and reporting oneself is refused.' },
} as const
const forModerators = { ...offeredFreely, capability: 'moderation.serverReports' } as const
const forOperators = { ...offeredFreely, capability: 'moderation.operator' } as const

export const moderation = defineContract({
  name: 'moderation',
  description: 'User and message reports, global account bans and the operators’ audit log of their actions.',
  data: {
    MessageSnapshot,
    Report,
    AccountBan,
    AccountUnbanned,
    BanStatus,
    OperatorEvent,
    ReportPage,
    OperatorEventPage,
  },
  requestIds: { keepHours: 24 },
  commands: {
    reportMessage: {
      ...anybody,
      description: 'Report a message to the server’s moderators, or to the operators, with a snapshot of it.',
      consequence: 'Reports this message as you',
      effect: 'write',
      input: z.object({
        serverId: id.optional(),
        channelId: id,
        messageId: id,
        targetUser: id,
        reason: ReportReason,
        note,
        toOperator: z.boolean().optional(),
        snapshot: MessageSnapshot,
      }),
      output: Report,
      errors: { CANNOT_REPORT_SELF: { status: 400, message: 'You cannot report your own message' } },
      emits: ['reportOpened'],
      example: {
        serverId: 's-1',
        channelId: 'c-1',
        messageId: 'm-1',
        targetUser: 'a-2',
        reason: 'spam',
        snapshot: { text: 'Buy now', authorId: 'a-2', authorName: 'Bo', at: '2026-11-27T12:05:00.000Z', files: [] },
      },
    },
    reportPerson: {
      ...anybody,
      description: 'Report a person in a server to its moderators, or to the operators.',
      consequence: 'Reports this person as you',
      effect: 'write',
      input: z.object({
        serverId: id,
        targetUser: id,
        reason: ReportReason,
        note,
        toOperator: z.boolean().optional(),
      }),
      output: Report,
      errors: { CANNOT_REPORT_SELF: { status: 400, message: 'You cannot report yourself' } },
      emits: ['reportOpened'],
      example: { serverId: 's-1', targetUser: 'a-2', reason: 'harassment' },
    },
    listReports: {
      ...forModerators,
      description: 'List a server’s reports for its moderators, newest first, without those about the caller.',
      effect: 'read',
      input: z.object({ serverId: id, state: ReportState.default('open'), ...pages }),
      output: ReportPage,
      errors: invalidCursor,
      example: { serverId: 's-1', state: 'open', limit: 50 },
    },
    resolveReport: {
      ...forModerators,
      description: 'Mark a server’s report handled, with the action taken.',
      consequence: 'Closes this report',
      effect: 'write',
      input: z.object({
        serverId: id,
        reportId: id,
        action: z.enum(['dismissed', 'deleted', 'timed_out', 'kicked', 'banned', 'warned']),
      }),
      output: Report,
      errors: {
        ...noReport,
        CANNOT_HANDLE_SELF: { status: 403, message: 'You cannot handle a report about yourself' },
      },
      emits: ['reportResolved'],
      example: { serverId: 's-1', reportId: 'report-1', action: 'dismissed' },
    },
    operatorReports: {
      ...forOperators,
      description: 'List the reports addressed to operators, newest first.',
      effect: 'read',
      input: z.object({ state: ReportState.default('open'), ...pages }),
      output: ReportPage,
      errors: invalidCursor,
      example: { state: 'open', limit: 50 },
    },
    handleOperatorReport: {
      ...forOperators,
      description: 'Handle a report addressed to operators, and record that in their audit log.',
      consequence: 'Closes this report',
      effect: 'write',
      input: z.object({
        reportId: id,
        action: z.enum(['nothing', 'warned', 'closed_server', 'banned_account']),
        note,
      }),
      output: Report,
      errors: { ...noReport, ALREADY_HANDLED: { status: 409, message: 'This report is already handled' } },
      emits: ['reportResolved', 'operatorLogged'],
      example: { reportId: 'report-1', action: 'warned', note: 'First time' },
    },
    banAccount: {
      ...forOperators,
      description: 'Ban an account across the platform, with its e-mail addresses, and record that in the audit log.',
      consequence: 'Bans this account everywhere',
      effect: 'destructive',
      input: z.object({
        userId: id,
        emailHashes: z.array(emailHash).max(20).readonly().default([]),
        reason: reasonText,
      }),
      output: AccountBan,
      errors: {
        CANNOT_BAN_SELF: { status: 400, message: 'You cannot ban your own account' },
        ALREADY_BANNED: { status: 409, message: 'This account is already banned' },
      },
      tool: { needsApproval: true, did: 'Banned an account globally', doing: 'Banning an account globally' },
      emits: ['accountBanned', 'operatorLogged'],
      example: { userId: 'a-2', emailHashes: ['sha256:9f86d081'], reason: 'Spam' },
    },
    unbanAccount: {
      ...forOperators,
      description: 'Lift an account’s ban, and record that in the audit log.',
      consequence: 'Lifts this account’s ban',
      effect: 'write',
      input: z.object({ userId: id, reason: reasonText }),
      output: AccountUnbanned,
      errors: { NOT_BANNED: { status: 404, message: 'This account is not banned' } },
      emits: ['accountUnbanned', 'operatorLogged'],
      example: { userId: 'a-2', reason: 'It was a mistake' },
    },
    checkAccountBan: {
      ...forOperators,
      description: 'Tell whether an account or an e-mail hash is banned.',
      effect: 'read',
      input: z.object({ userId: id.optional(), emailHash: emailHash.optional() }),
      output: BanStatus,
      errors: { INVALID_QUERY: { status: 400, message: 'Give userId or emailHash' } },
      tool: { reason: 'Ban checks are kept to operators and to the sign-in service’s own hooks.' },
      example: { userId: 'a-2' },
    },
    logOperatorAction: {
      ...forOperators,
      description: 'Record an operator’s action in the operators’ audit log.',
      consequence: null,
      effect: 'write',
      input: z.object({ action: trimmedText(100), target: id, reason: reasonText, detail: logDetail.optional() }),
      output: OperatorEvent,
      errors: {},
      emits: ['operatorLogged'],
      example: { action: 'close_server', target: 's-1', reason: 'Spam', detail: { name: 'Garden club' } },
    },
    operatorLog: {
      ...forOperators,
      description: 'Read the operators’ audit log, newest first, for one target or for all.',
      effect: 'read',
      input: z.object({ target: id.optional(), ...pages }),
      output: OperatorEventPage,
      errors: invalidCursor,
      example: { limit: 50 },
    },
  },
  events: {
    reportOpened: { description: 'A report was opened.', topic: 'moderation:reports', payload: Report },
    reportResolved: { description: 'A report was marked done.', topic: 'moderation:reports', payload: Report },
    accountBanned: {
      description: 'An account was banned across the platform.',
      topic: 'moderation:bans',
      payload: AccountBan,
    },
    accountUnbanned: {
      description: 'An account’s ban was lifted.',
      topic: 'moderation:bans',
      payload: AccountUnbanned,
    },
    operatorLogged: {
      description: 'An operator’s action was recorded.',
      topic: 'moderation:operator',
      payload: OperatorEvent,
    },
  },
})
