import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, filledText, id } from '../fields.ts'
import { CloudflareBinding } from './design-graph.ts'
import { nodeId, time } from './fields.ts'
import { examples, invalid, keptReads, keptWrites, scopeDenied } from './parts.ts'
import { sealed, TurnKeyId } from './turn.ts'

const key = { nodeId, binding: CloudflareBinding, keyId: TurnKeyId }
const Assigned = z.object({ assigned: z.boolean(), revision: count })
const example = { ...examples.node, binding: examples.binding, keyId: examples.keyId }

/** The private keys with which a place checks its relay. */
export const turnCommands = {
  turnStatus: {
    ...keptReads,
    description: 'Tell whether a resource has its key.',
    input: z.object({ placeId: id, ...key }),
    output: Assigned,
    errors: scopeDenied,
    example,
  },
  turnAssign: {
    ...keptWrites,
    description: 'Give a resource its sealed key, or take it away with null.',
    input: z.object({ placeId: id, ...key, expectedRevision: count, sealed: sealed.nullable() }),
    output: Assigned,
    errors: { ...scopeDenied, ...invalid },
    example: { ...example, expectedRevision: 0, sealed: null },
  },
  turnLease: {
    ...keptWrites,
    description: 'Go through a short check of the relay, step by step.',
    input: z.object({
      placeId: id,
      step: z.enum(['begin', 'current', 'recordCredentials', 'finish']),
      leaseId: z.uuid(),
      nodeId: nodeId.optional(),
      binding: CloudflareBinding.optional(),
      keyId: TurnKeyId.optional(),
      expectedRevision: count.optional(),
      username: filledText(1024).optional(),
    }),
    output: z.object({
      active: z.boolean(),
      sealed: z.string().optional(),
      scope: z.string().optional(),
      username: z.string().optional(),
      keyId: TurnKeyId.optional(),
      expiresAt: time.optional(),
    }),
    errors: { ...invalid, ...scopeDenied },
    example: { ...examples.place, step: 'current', leaseId: '7e0c1f2a-5b1d-4c3e-9a8b-0d6f2e4c1a35' },
  },
} as const satisfies Record<string, CommandSpec>
