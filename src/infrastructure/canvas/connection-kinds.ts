import { type DesignEdge, isConfiguredEdge, isInferredEdge } from '../design/design-graph.ts'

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

export const connectionName = (edge: DesignEdge, source: string | undefined, target: string | undefined) =>
  `${words[connectionKind(edge)].name} from ${source} to ${target}`

export const connectionHint = (edge: DesignEdge) => `${words[connectionKind(edge)].hint}${edge.label}`
