import { z } from '#core/zod.ts'
import { dateTime, filledText, id, logDetail, textUpTo, trimmedText } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const reasonText = trimmedText(1000)
const filled = z.string().min(1)

export const ReportReason = z.enum([
  'spam',
  'harassment',
  'hate',
  'violence',
  'sexual',
  'self_harm',
  'illegal',
  'other',
])
export const ReportState = z.enum(['open', 'done'])

/** A message as it was when somebody reported it. */
export const MessageSnapshot = z.object({
  text: z.string(),
  authorId: id,
  authorName: filled,
  at: dateTime,
  /** The names of its attached files. */
  files: z.array(z.string()).readonly(),
})

export type Report = z.output<typeof Report>
export const Report = z.object({
  id,
  serverId: id.optional(),
  channelId: id.optional(),
  messageId: id.optional(),
  /** Who reported. */
  by: id,
  targetUser: id.describe('The person reported, or the author of the reported message'),
  reason: ReportReason,
  note: textUpTo(1000).optional().describe('The reporter’s words'),
  to: z.enum(['server', 'operator']).describe('The server’s moderators, or the platform’s operators'),
  state: ReportState,
  snapshot: MessageSnapshot.optional(),
  action: z.string().optional().describe('What was done about it'),
  handledBy: id.optional(),
  handledAt: dateTime.optional(),
  createdAt: dateTime,
})

export type AccountBan = z.output<typeof AccountBan>
export const AccountBan = z.object({
  userId: id,
  emailHashes: z.array(filled).describe('Hashes of the account’s e-mail addresses, which are banned with it'),
  by: id,
  reason: reasonText,
  createdAt: dateTime,
})

export const AccountUnbanned = z.object({ userId: id, unbanned: z.boolean() })
export const BanStatus = z.object({ banned: z.boolean(), ban: AccountBan.optional() })

/** What an operator did, and why. */
export type OperatorEvent = z.output<typeof OperatorEvent>
export const OperatorEvent = z.object({
  id,
  by: id,
  action: filledText(100),
  target: id,
  reason: reasonText,
  detail: logDetail.optional(),
  createdAt: dateTime,
})

export const ReportPage = pageOf(Report)
export const OperatorEventPage = pageOf(OperatorEvent)
