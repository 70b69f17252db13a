import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { Invite, JoinsPaused, Revoked } from './data.ts'
import { noServer, notAllowed, unclaimed } from './refusals.ts'

const managed = { ...offeredFreely, capability: 'member.manageInvites', errors: noServer } as const

/** 30 days. */
const MAX_HOURS = 720

export const inviteCommands = {
  pauseJoins: {
    ...managed,
    description: 'Pause joins for 1, 6 or 24 hours, with null until further notice, or resume them with 0.',
    consequence: 'Keeps new people out for a while, or lets them in again',
    effect: 'write',
    input: z.object({ serverId: id, hours: z.literal([0, 1, 6, 24]).nullable() }),
    output: JoinsPaused,
    emits: ['joinsPaused'],
    example: { serverId: 's-1', hours: 1 },
  },
  makeInvite: {
    ...offeredFreely,
    description: 'Make an invite link. It ends after 7 days unless `hours` says otherwise; null makes one with no end.',
    consequence: 'Makes a link that lets others in',
    effect: 'write',
    input: z.object({
      serverId: id,
      hours: z.number().check(z.gt(0), z.lte(MAX_HOURS)).nullish(),
      maxUses: z.int().check(z.gte(1), z.lte(100)).optional(),
    }),
    output: Invite,
    errors: { ...noServer, ...unclaimed, ...notAllowed },
    capability: 'member.invite',
    emits: ['inviteMade'],
    example: { serverId: 's-1', maxUses: 10 },
  },
  invites: {
    ...managed,
    description: 'List a server’s live invites, newest first.',
    effect: 'read',
    input: z.object({ serverId: id }),
    output: z.array(Invite),
    example: { serverId: 's-1' },
  },
  revokeInvite: {
    ...managed,
    description: 'Stop one invite, or every invite of the server when no `code` is given.',
    consequence: 'Revokes this invite',
    effect: 'write',
    input: z.object({ serverId: id, code: id.optional() }),
    output: Revoked,
    emits: ['inviteRevoked'],
    example: { serverId: 's-1', code: 'K7P2QX' },
  },
} as const satisfies Record<string, CommandSpec>
