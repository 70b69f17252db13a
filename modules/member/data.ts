import { z } from '#core/zod.ts'
import { count, dateTime, id } from '../fields.ts'
import { pageOf } from '../paging.ts'

export type Role = z.output<typeof Role>
export const Role = z.enum(['admin', 'moderator', 'billing_admin'])
export const Kind = z.enum(['person', 'bot'])

export type Member = z.output<typeof Member>
export const Member = z.object({
  serverId: id,
  memberId: id,
  kind: Kind,
  /** How to show them. Absent when the backend doesn't know. */
  name: z.string().optional(),
  owner: z.boolean().describe('Made the server, and can’t leave, be removed or be banned'),
  roles: z.array(Role).optional(),
  /** When an active timeout ends. */
  timeoutUntil: dateTime.optional(),
  seatAsked: dateTime.optional().describe('When they asked for a seat, as long as nobody has answered'),
  seatAnswer: z.object({ ok: z.boolean(), at: dateTime }).optional().describe('What they were last answered'),
  joinedAt: dateTime,
})

/** One member of one server. */
export const Membership = z.object({ serverId: id, memberId: id })

/** `by` took them out. */
export const Removed = z.object({ ...Membership.shape, by: id })

export type Invite = z.output<typeof Invite>
export const Invite = z.object({
  code: id,
  serverId: id,
  createdBy: id,
  createdAt: dateTime,
  expiresAt: dateTime.optional().describe('Absent when it has no end'),
  maxUses: z.int().min(1).optional().describe('How many people it can bring in. Absent when there is no limit'),
  uses: count.describe('How many people it has brought in'),
})

export type Ban = z.output<typeof Ban>
export const Ban = z.object({
  ...Membership.shape,
  name: z.string().optional().describe('How to show them, as it was when they were banned'),
  /** Who banned them. */
  by: id,
  reason: z.string().optional(),
  createdAt: dateTime,
})

export const MemberPage = pageOf(Member)
export const BanPage = pageOf(Ban)

export const Revoked = z.object({
  serverId: id,
  code: id.optional().describe('The invite that was stopped. Absent when every invite of the server was'),
  revoked: count,
})

export const JoinsPaused = z.object({ serverId: id, pausedUntil: dateTime.optional() })
