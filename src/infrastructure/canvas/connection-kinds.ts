import { type DesignEdge, type DesignNode, isConfiguredEdge, isInferredEdge } from '../design/design-graph.ts'

/** What a connection rests on. The first two were observed, so nobody can draw them elsewhere. */
export type ConnectionKind = 'configured' | 'inferred' | 'planned'

export function connectionKind(edge: DesignEdge): ConnectionKind {
  if (isConfiguredEdge(edge)) return 'configured'
  return isInferredEdge(edge) ? 'inferred' : 'planned'
}

export const isObserved = (edge: DesignEdge) => connectionKind(edge) !== 'planned'

const words: Readonly<Record<ConnectionKind, { readonly name: string; readonly hint: string }>> = {
  configured: { name: 'Configured connection', hint: '' },
  inferred: { name: 'AI-discovered connection', hint: 'AI-discovered: ' },
  planned: { name: 'Connection', hint: 'Planned: ' },
}

type Named = Pick<DesignNode, 'name'> | undefined

export const connectionName = (edge: DesignEdge, source: Named, target: Named) =>
  `${words[connectionKind(edge)].name} from ${source?.name} to ${target?.name}`

export const connectionHint = (edge: DesignEdge) => `${words[connectionKind(edge)].hint}${edge.label}`
