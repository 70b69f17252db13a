import { createContext } from 'react'
import type { DesignGraph } from '../../../design/design-graph.ts'

/** The designer's graph, for the views that show a part of it. */
export type GraphHost = {
  readonly graph: DesignGraph
  readonly selected?: string
  readonly onSelect: (nodeId: string) => void
  readonly onOpen: (nodeId: string) => void
}

/** Filled by the designer around its views. */
export const GraphHostContext = createContext<GraphHost | null>(null)
