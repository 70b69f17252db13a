import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, id } from '../fields.ts'
import { scanError, ScanResult } from './data.ts'
import * as design from './design-graph.ts'
import { nodeId } from './fields.ts'
import { conflict, examples, invalid, keptWrites, scopeDenied } from './parts.ts'

const { CloudflareBinding, DesignGraph, DesignNode, edges, InventoryStatus, RelationshipReport } = design

const versioned = { placeId: id, version: count }
/** A change of one node holds only while the node is what the caller thinks. */
const onNode = { ...versioned, nodeId, expected: CloudflareBinding }

const { binding, node, place } = examples
const emptyGraph = { nodes: [], edges: [] }
const status = { checkedAt: examples.time, missing: [], unavailable: [] }
const relationships = { checkedAt: examples.time, unresolved: [], unavailable: [] }

/** What was found in the linked repository and in the provider's account. */
export const inventoryCommands = {
  scanBegin: {
    ...keptWrites,
    description: 'Begin to scan a branch of the linked repository, unless a scan runs or nothing changed.',
    input: z.object({ placeId: id, repository: id, branch: id, fingerprint: id, force: z.boolean().optional() }),
    output: z.object({ leased: z.boolean(), token: z.string().optional(), fingerprint: z.string().optional() }),
    errors: {},
    example: { ...place, repository: 'tidepool/app', branch: 'main', fingerprint: '3f1c9ab' },
  },
  scanFinish: {
    ...keptWrites,
    description: 'End a scan with its result or its error.',
    input: z.object({
      placeId: id,
      token: id,
      fingerprint: id,
      result: ScanResult.optional(),
      error: scanError.optional(),
    }),
    output: z.object({ applied: z.boolean() }),
    errors: {},
    emits: ['scanFinished'],
    example: { ...place, token: 'scan-1', fingerprint: '3f1c9ab', error: 'The repository can’t be read' },
  },
  saveCloudflareInventory: {
    ...keptWrites,
    description: 'Save the resources that were found and chosen, with their connections.',
    input: z.object({
      ...versioned,
      graph: DesignGraph,
      cloudflareScope: CloudflareBinding,
      relationships: RelationshipReport.optional(),
      refresh: z.object({ complete: z.array(CloudflareBinding).max(200), status: InventoryStatus }).optional(),
    }),
    output: z.object({ added: count, full: z.boolean(), version: count }),
    errors: { ...conflict, ...invalid, ...scopeDenied },
    emits: ['cloudflareInventoryUpdated'],
    example: { ...place, version: 1, graph: emptyGraph, cloudflareScope: binding },
  },
  saveCreatedResource: {
    ...keptWrites,
    description: 'Connect a resource that was just made with the saved design.',
    input: z.object({ ...onNode, resource: DesignNode }),
    output: z.object({ status: z.enum(['connected', 'existing', 'conflict']), nodeId: nodeId.optional() }),
    errors: {},
    emits: ['cloudflareInventoryUpdated'],
    example: { ...node, version: 1, expected: binding, resource: examples.resource },
  },
  saveRelationshipRefresh: {
    ...keptWrites,
    description: 'Update one resource’s connections.',
    input: z.object({ ...onNode, edges, relationships: RelationshipReport }),
    output: z.object({ status: z.enum(['updated', 'partial', 'conflict']) }),
    errors: invalid,
    example: { ...node, version: 1, expected: binding, edges: [], relationships },
  },
  savePresenceRefresh: {
    ...keptWrites,
    description: 'Update whether one resource is still there.',
    input: z.object({
      ...onNode,
      graph: DesignGraph,
      complete: z.array(CloudflareBinding).max(1),
      status: InventoryStatus,
    }),
    output: z.object({ status: z.enum(['updated', 'conflict']) }),
    errors: invalid,
    example: { ...node, version: 1, expected: binding, graph: emptyGraph, complete: [binding], status },
  },
  saveCache: {
    ...keptWrites,
    description: 'Keep something that was learnt, so that it needn’t be read again soon.',
    input: z.object({
      ...versioned,
      kind: z.enum(['discoveryPlan', 'relationshipPlan', 'inventoryIdentity', 'analyticsMetadata']),
      payload: z.unknown(),
    }),
    output: z.object({ saved: z.boolean() }),
    errors: { ...conflict, ...invalid },
    example: { ...place, version: 1, kind: 'relationshipPlan', payload: {} },
  },
} as const satisfies Record<string, CommandSpec>
