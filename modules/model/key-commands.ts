import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id, trimmedText } from '../fields.ts'
import { KeyProvider, ModelKeyStatus } from './data.ts'

const forPeople = { reason: 'A model key is a secret entered in settings, never handled by a tool' }
const notOffered = { tool: forPeople, cli: forPeople }

/** A place's own keys for models. No answer and no event holds a key. */
export const keyCommands = {
  status: {
    ...notOffered,
    description:
      'Show the status of a place’s own encrypted model key (provider, last-4 hint, and timestamp), or null when none is set.',
    effect: 'read',
    input: z.object({ placeId: id, provider: KeyProvider.optional() }),
    output: ModelKeyStatus.nullable(),
    errors: {},
    capability: 'model.read',
    example: { placeId: 'place-1' },
  },
  set: {
    ...notOffered,
    description: 'Validate, encrypt, and store a place’s own model key.',
    consequence: 'Lets the bots here spend with this key',
    effect: 'write',
    input: z.object({ placeId: id, provider: KeyProvider, key: trimmedText(500) }),
    output: ModelKeyStatus,
    errors: {
      KEYS_OFF: { status: 503, message: 'Own model keys are not configured here yet' },
      INVALID_KEY: { status: 400, message: 'The model key was refused' },
    },
    capability: 'model.write',
    emits: ['keySet'],
    example: { placeId: 'place-1', provider: 'anthropic', key: 'sk-ant-made-up' },
  },
  clear: {
    ...notOffered,
    description: 'Remove a place’s own encrypted model key for a provider, or all keys when no provider is named.',
    consequence: 'Removes this key',
    effect: 'write',
    input: z.object({ placeId: id, provider: KeyProvider.optional() }),
    output: z.object({ cleared: z.boolean() }),
    errors: {},
    capability: 'model.write',
    emits: ['keyCleared'],
    example: { placeId: 'place-1', provider: 'anthropic' },
  },
} as const satisfies Record<string, CommandSpec>
