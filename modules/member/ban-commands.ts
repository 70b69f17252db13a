import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, trimmedTextUpTo } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { Ban, BanPage, Membership } from './data.ts'
import { noServer, notAllowed, ownerStays } from './refusals.ts'

const banning = { ...offeredFreely, capability: 'member.ban' } as const

export const banCommands = {
  ban: {
    ...banning,
    description:
      'Take a person out of a server and keep them out until the ban is lifted. Someone who is banned already is left as they are.',
    consequence: 'Bans this person from the server',
    effect: 'write',
    input: z.object({ ...Membership.shape, reason: trimmedTextUpTo(300).optional() }),
    output: Ban,
    errors: { ...noServer, ...ownerStays, ...notAllowed },
    emits: ['banned', 'removed'],
    example: { serverId: 's-1', memberId: 'a-2', reason: 'Spam' },
  },
  lift: {
    ...banning,
    description: 'Let a banned person back in by invite. Someone who isn’t banned is left as they are.',
    consequence: 'Lets this person back in',
    effect: 'write',
    input: Membership,
    output: Membership,
    errors: { ...noServer, ...notAllowed },
    emits: ['lifted'],
    example: { serverId: 's-1', memberId: 'a-2' },
  },
  bans: {
    ...banning,
    description: 'List who is banned from a server, oldest first, a page at a time.',
    effect: 'read',
    input: z.object({ serverId: id, ...paging({ limit: 20, max: 100 }) }),
    output: BanPage,
    errors: { ...noServer, ...invalidCursor },
    example: { serverId: 's-1', limit: 20 },
  },
} as const satisfies Record<string, CommandSpec>
