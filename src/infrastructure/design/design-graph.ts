import { z } from '#core/zod.ts'
import {
  DesignGraph as StoredGraph,
  DesignNode as StoredNode,
  type DesignEdge,
} from '#modules/infrastructure/design-graph.ts'
import { textUpTo } from '#modules/fields.ts'
import { checkResourceConfig } from './resource-config.ts'
import { resourceNodeTypes } from './resource-types.ts'

export type { CloudflareBinding, DesignEdge, EdgeProvenance } from '#modules/infrastructure/design-graph.ts'
export { RelationshipReport as designRelationshipsSchema } from '#modules/infrastructure/design-graph.ts'

export const MAX_RESOURCES = 200
export const MAX_CONNECTIONS = 600
/** How far a resource may lie from the origin on either axis. */
export const MAX_COORDINATE = 1_000_000
export const MAX_NAME_LENGTH = 120
export const MAX_SETTING_LENGTH = 1000

const designNode = StoredNode.extend({
  type: z.enum(resourceNodeTypes),
  runtime: StoredNode.shape.runtime.refine(
    runtime => !runtime?.cloudflare || runtime.appId === `cloudflare:${runtime.cloudflare.environmentId}`,
    'A Cloudflare binding needs its environment connection.',
  ),
})

export type DesignNode = z.output<typeof designNode>
export type ResourceRuntime = NonNullable<DesignNode['runtime']>
/** What the designer can draw: of all that can be stored, known types and connections that join two resources. */
export type DesignGraph = { nodes: DesignNode[]; edges: DesignEdge[] }

/** A saved design. */
export const designGraphSchema = StoredGraph.extend({ nodes: z.array(designNode).max(MAX_RESOURCES) }).superRefine(
  checkJoins,
)

/** A saved design whose details fit its resources. */
export const checkedDesignGraphSchema = designGraphSchema.superRefine(({ nodes }, context) => {
  for (const [index, { type, config }] of nodes.entries()) {
    for (const { key, message } of checkResourceConfig(type, config)) {
      context.addIssue({ code: 'custom', path: ['nodes', index, 'config', key], message })
    }
  }
})

/** A design in the making, in which a name may still be missing. */
export const draftGraphSchema = StoredGraph.extend({
  nodes: z.array(designNode.extend({ name: textUpTo(MAX_NAME_LENGTH) })).max(MAX_RESOURCES),
}).superRefine(checkJoins)

function checkJoins({ nodes, edges }: DesignGraph, context: z.RefinementCtx) {
  const say = (message: string) => context.addIssue({ code: 'custom', message })
  const nodeIds = new Set(nodes.map(({ id }) => id))
  const isUnique = nodeIds.size === nodes.length && new Set(edges.map(({ id }) => id)).size === edges.length
  if (!isUnique) say('Resource and connection IDs must be unique.')
  const joined = new Set<string>()
  for (const { id, from, to } of edges) {
    const pair = `${from} ${to}`
    if (joined.has(pair)) say('Two resources can have only one connection in the same direction.')
    joined.add(pair)
    if (from === to || !nodeIds.has(from) || !nodeIds.has(to)) {
      say(`Connection ${id} does not join compatible resources.`)
    }
  }
}

export const emptyDesignGraph = (): DesignGraph => ({ nodes: [], edges: [] })

/** Nothing when there is a graph that can't be read, so that nobody takes it for an empty one and saves over it. */
export const readDesignGraph = (value: unknown): DesignGraph | undefined =>
  value == null ? emptyDesignGraph() : designGraphSchema.safeParse(value).data

export const parseDesignGraph = (value: unknown): DesignGraph => readDesignGraph(value) ?? emptyDesignGraph()

/** The provider's configuration confirms the connection. */
export const isConfiguredEdge = ({ evidence, provenance = [] }: DesignEdge) =>
  evidence === 'configured' && provenance.length > 0

/** A bot read the connection out of the provider's data. */
export const isInferredEdge = ({ evidence, provenance = [] }: DesignEdge) =>
  evidence === 'inferred' && provenance.length > 0
