import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, trimmedText } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { Emoji, EmojiRemoved, imageKey } from './data.ts'
import { notFound } from './refusals.ts'

/** Wider than what is accepted, so that a wrong name is refused in words. */
const name = trimmedText(100)

const badName = {
  ...notFound,
  INVALID_EMOJI: { status: 400, message: 'Emoji names are 2 to 32 letters, digits or underscores' },
  NAME_TAKEN: { status: 409, message: 'That emoji name is already taken' },
}

export const emojiCommands = {
  createEmoji: {
    ...offeredFreely,
    description: 'Add a custom emoji to a server.',
    consequence: null,
    effect: 'write',
    input: z.object({ id, name, key: imageKey }),
    output: Emoji,
    errors: {
      ...badName,
      LIMIT_REACHED: { status: 409, message: 'This server already has the maximum number of emoji' },
    },
    capability: 'server.manageEmoji',
    emits: ['emojiChanged'],
    example: { id: 's-1', name: 'party', key: 'uploads/party.png' },
  },
  renameEmoji: {
    ...offeredFreely,
    description: 'Rename a custom emoji. It keeps its former names.',
    consequence: null,
    effect: 'write',
    input: z.object({ id, emojiId: id, name }),
    output: Emoji,
    errors: badName,
    capability: 'server.manageEmoji',
    emits: ['emojiChanged'],
    example: { id: 's-1', emojiId: 'e-1', name: 'confetti' },
  },
  removeEmoji: {
    cli: true,
    description: 'Take a custom emoji away.',
    consequence: 'Removes this emoji from the server',
    effect: 'destructive',
    input: z.object({ id, emojiId: id }),
    output: EmojiRemoved,
    errors: notFound,
    capability: 'server.manageEmoji',
    tool: { needsApproval: true, did: 'Removed a custom emoji', doing: 'Removing a custom emoji' },
    emits: ['emojiRemoved'],
    example: { id: 's-1', emojiId: 'e-1' },
  },
  listEmoji: {
    ...offeredFreely,
    description: 'List a server’s custom emoji.',
    effect: 'read',
    input: z.object({ id }),
    output: z.array(Emoji),
    errors: notFound,
    capability: 'server.read',
    example: { id: 's-1' },
  },
} as const satisfies Record<string, CommandSpec>
