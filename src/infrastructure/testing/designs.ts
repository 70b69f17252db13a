import type { DesignDraft } from '../design/design-draft.ts'
import type { DesignEdge, DesignGraph, DesignNode } from '../design/design-graph.ts'
import { type ResourceNodeType, resourceTypeInfo } from '../design/resource-types.ts'

/** A resource named after its id. */
export const resource = (id: string, type: ResourceNodeType, rest: Partial<DesignNode> = {}): DesignNode => ({
  id,
  type,
  name: id,
  setting: resourceTypeInfo(type).defaultValue,
  source: '',
  x: 0,
  y: 0,
  ...rest,
})

/** A connection that is named after its ends, `api>db`. */
export function connection(id: string, rest: Partial<DesignEdge> = {}): DesignEdge {
  const [from = '', to = ''] = id.split('>')
  return { id: `${from}-${to}`, from, to, label: 'calls', evidence: 'draft', ...rest }
}

export const provenance = [{ operationId: 'workers.bindings', operationPath: '/workers', path: {}, pointer: '/0' }]

/** A website, its service and the service's database. */
export const shop: DesignGraph = {
  nodes: [
    resource('web', 'website', { x: 0 }),
    resource('api', 'service', { x: 320 }),
    resource('db', 'database', { x: 640 }),
  ],
  edges: [connection('web>api'), connection('api>db', { label: 'reads / writes', evidence: 'configured', provenance })],
}

export const draftOf = (graph: DesignGraph, rest: Partial<DesignDraft> = {}): DesignDraft => ({
  graph,
  saved: graph,
  history: [],
  revision: 3,
  ...rest,
})
