import { z } from '#core/zod.ts'
import { count, id, textUpTo } from '../fields.ts'
import { CloudflareBinding } from './design-graph.ts'
import { nodeId, time } from './fields.ts'

/** The source of a view that looks a TURN key up. */
export const TURN_LOOKUP = 'cloudflare.turn.lookup'
export const TURN_RELAY = 'turns:turn.cloudflare.com:443?transport=tcp'

export const TurnKeyId = z.string().regex(/^[a-f0-9]{32}$/)
export const sealed = textUpTo(4096).describe('The key’s secret, sealed')

/** The key with which a place checks its relay. */
export const TurnAssignment = z.object({
  placeId: id,
  nodeId,
  binding: CloudflareBinding,
  keyId: TurnKeyId,
  sealed,
  revision: count.describe('What the next change names'),
  by: z.string(),
  at: time,
  lease: z
    .object({
      id: z.uuid(),
      userId: z.string(),
      until: time,
      active: z.boolean(),
      username: textUpTo(1024).optional(),
    })
    .optional()
    .describe('The check that runs'),
})
