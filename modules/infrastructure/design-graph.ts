import { safeRecord, z } from '#core/zod.ts'
import { filledText, textUpTo, trimmedText } from '../fields.ts'
import { nodeId, pastTime, path } from './fields.ts'

/** Where a resource lives in the provider's account. */
export type CloudflareBinding = z.output<typeof CloudflareBinding>
export const CloudflareBinding = z.strictObject({
  environmentId: filledText(100),
  principal: filledText(200),
  product: z
    .string()
    .regex(/^[a-z0-9-]{1,100}$/)
    .describe('An area of the provider’s API'),
  collection: filledText(200).optional(),
  path: path.describe('What the API’s addresses need, such as an account’s id'),
})

const coordinate = z.number().min(-1_000_000).max(1_000_000)

/** A resource of a design. */
export type DesignNode = z.output<typeof DesignNode>
export const DesignNode = z.strictObject({
  id: nodeId,
  type: filledText(60),
  kind: trimmedText(100).optional(),
  name: trimmedText(120),
  setting: textUpTo(1000),
  source: textUpTo(1000).describe('Where it came from'),
  config: safeRecord(textUpTo(80), textUpTo(4000)).optional(),
  runtime: z
    .strictObject({
      appId: trimmedText(200),
      resourceId: trimmedText(300).optional(),
      cloudflare: CloudflareBinding.optional(),
    })
    .optional()
    .describe('What runs in its place'),
  x: coordinate,
  y: coordinate,
})

const bindingKey = filledText(100)

/** The reading of the provider's configuration in which a connection was seen. */
export type EdgeProvenance = z.output<typeof EdgeProvenance>
export const EdgeProvenance = z.strictObject({
  operationId: filledText(200),
  // Readings of older backends lack the next three.
  operationVersion: filledText(200).optional(),
  checkedAt: pastTime.optional(),
  kind: z.literal('configured').optional(),
  operationPath: filledText(2000),
  path,
  pointer: textUpTo(2000).describe('Where in the answer it stands'),
  collectionRow: z
    .object({
      pointer: textUpTo(2000),
      query: safeRecord(z.string(), z.union([z.string(), z.number()])).optional(),
    })
    .optional(),
  resourceNodeId: filledText(160).optional(),
  pathBindings: safeRecord(bindingKey, bindingKey).optional(),
})

/** A connection of a design. */
export type DesignEdge = z.output<typeof DesignEdge>
export const DesignEdge = z.strictObject({
  id: nodeId,
  from: nodeId,
  to: nodeId,
  label: filledText(120),
  evidence: z.enum(['configured', 'inferred', 'draft']),
  provenance: z.array(EdgeProvenance).min(1).max(20).optional(),
})

export const edges = z.array(DesignEdge).max(600)

/** Whatever can be stored. The designer itself asks for more: known types, and connections that fit. */
export type DesignGraph = z.output<typeof DesignGraph>
export const DesignGraph = z.strictObject({ nodes: z.array(DesignNode).max(200), edges })

const UnresolvedReference = z.looseObject({
  sourceNodeId: nodeId,
  target: z.looseObject({
    product: filledText(100),
    path: path.optional(),
    kind: textUpTo(100).optional(),
    id: textUpTo(500).optional(),
    name: textUpTo(500).optional(),
  }),
  label: textUpTo(120).optional(),
  provenance: EdgeProvenance,
})

const reason = textUpTo(1000)

/** What the check of a design's connections couldn't join, or couldn't read. */
export type RelationshipReport = z.output<typeof RelationshipReport>
export const RelationshipReport = z.strictObject({
  checkedAt: pastTime,
  unresolved: z.array(z.looseObject({ reference: UnresolvedReference, reason })).max(600),
  unavailable: z.array(z.strictObject({ nodeId, reason })).max(200),
})

/** Which of a design's resources are still there. */
export type InventoryStatus = z.output<typeof InventoryStatus>
export const InventoryStatus = z.strictObject({
  checkedAt: pastTime,
  missing: z.array(nodeId).max(200),
  unavailable: z
    .array(
      z.strictObject({
        nodeId,
        kind: z
          .enum(['policy-blocked', 'denied', 'rate-limited', 'schema-incompatible', 'incomplete', 'unavailable'])
          .optional(),
        reason,
      }),
    )
    .max(200),
})
