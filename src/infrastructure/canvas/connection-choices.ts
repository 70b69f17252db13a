import { connectionLabel } from '../design/connection-label.ts'
import { type DesignEdge, type DesignGraph, type DesignNode, MAX_CONNECTIONS } from '../design/design-graph.ts'
import { newConnectionLabel } from '../design/design-reducer.ts'
import { type ConnectionKind, connectionKind } from './connection-kinds.ts'

/** Whether a connection can be drawn, or `replacing` moved there. */
export const canConnect = (graph: DesignGraph, from: string, to: string, replacing?: string): boolean =>
  (replacing !== undefined || graph.edges.length < MAX_CONNECTIONS) &&
  newConnectionLabel(graph, from, to, replacing) !== undefined

export type ConnectionChoices = {
  readonly source?: DesignNode
  /** Where a connection from the source may end. */
  readonly targets: readonly DesignNode[]
  readonly destination?: DesignNode
  readonly changed: boolean
  readonly label?: string
}

/** What an edited connection can become, with the ends that are chosen by now. */
export function connectionEditorChoices(
  { nodes, edges }: DesignGraph,
  edge: DesignEdge,
  from: string,
  to: string,
): ConnectionChoices {
  const source = nodes.find(({ id }) => id === from)
  const taken = new Set(edges.filter(other => other.from === from && other.id !== edge.id).map(other => other.to))
  const targets = source
    ? nodes.filter(node => node !== source && !taken.has(node.id) && connectionLabel(source.type, node.type))
    : []
  const destination = targets.find(({ id }) => id === to)
  const changed = from !== edge.from || to !== edge.to
  const newLabel = source && destination && connectionLabel(source.type, destination.type)
  return { source, targets, destination, changed, label: changed ? newLabel : edge.label }
}

const evidence: Readonly<Record<ConnectionKind, readonly [word: string, sentence: string]>> = {
  planned: ['Planned', 'This is a design, not verified runtime access.'],
  configured: ['Configured', 'Configuration confirms this reference, not traffic or health.'],
  inferred: ['AI-discovered', 'AI interpreted the referenced configuration; this is not confirmed access or traffic.'],
}

const connectionEvidenceWord = (edge: DesignEdge, changed: boolean) =>
  evidence[changed ? 'planned' : connectionKind(edge)]

export function connectionHelp(edge: DesignEdge, choices: ConnectionChoices, nodes: readonly DesignNode[]) {
  const { source, targets, destination, changed, label } = choices
  if (label) {
    const [word, sentence] = connectionEvidenceWord(edge, changed)
    const target = destination ?? nodes.find(({ id }) => id === edge.to)
    return `${word} connection: ${source?.name} ${label} ${target?.name}. ${sentence}`
  }
  if (source && targets.length === 0) return 'No compatible resources available. Add a resource to connect.'
  return undefined
}
