import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import * as data from './data.ts'
import { cannotMake, noLink, notYours } from './refusals.ts'

const { Bot, botName, BotTemplate, email, InviteReservation, templateCode: code } = data

export const templateCommands = {
  shareTemplate: {
    ...offeredFreely,
    description:
      'Make a shareable snapshot of one of the caller’s bots, optionally with plugins, connectors and daily routines.',
    consequence: 'Lets everybody with the link copy this bot',
    effect: 'write',
    input: z.object({
      id,
      plugins: data.plugins.optional(),
      connectors: data.connectors.optional(),
      routines: data.routines.optional(),
    }),
    output: BotTemplate,
    errors: notYours,
    capability: 'bot.maker',
    emits: ['templateCreated'],
    example: { id: 'bot-1', routines: [{ text: 'Sum up the day', time: '17:30', timeZone: 'Europe/Paris' }] },
  },
  getTemplate: {
    ...offeredFreely,
    description: 'Read a shared template by its link code.',
    effect: 'read',
    input: z.object({ code }),
    output: BotTemplate,
    errors: noLink,
    capability: { reason: 'The template code itself is what grants reading the template.' },
    example: { code: 'scout-7Qx2' },
  },
  installTemplate: {
    ...offeredFreely,
    description:
      'Make the caller’s own bot from a shared template, optionally under another name and in a given place.',
    consequence: 'Lets a bot in that somebody else made',
    effect: 'write',
    input: z.object({ code, placeId: id.optional(), name: botName.optional() }),
    output: Bot,
    errors: { ...noLink, ...cannotMake },
    capability: { reason: 'Any signed-in person can install a shared template into a place they can see.' },
    emits: ['created'],
    example: { code: 'scout-7Qx2', placeId: 'channel:c-1' },
  },
  reserveInvites: {
    ...offeredFreely,
    description:
      'Reserve up to 5 e-mail invitations for a template code, without the addresses that the code already has.',
    consequence: 'Invites people by e-mail as you',
    effect: 'write',
    input: z.object({ code, emails: z.array(email).min(1).max(5), senderEmail: email.optional() }),
    output: InviteReservation,
    errors: {
      ...noLink,
      DAILY_LIMIT: { status: 429, message: 'You can invite up to 20 people a day by email' },
    },
    capability: {
      reason:
        'Any signed-in person with a verified e-mail address can invite others to a template code, up to the daily cap.',
    },
    emits: ['invitesReserved'],
    example: { code: 'scout-7Qx2', emails: ['bo@example.com'] },
  },
} as const satisfies Record<string, CommandSpec>
