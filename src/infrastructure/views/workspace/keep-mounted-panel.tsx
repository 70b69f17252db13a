import { type ReactNode, use } from 'react'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { GraphHostContext } from '../runtime/graph/graph-host.ts'

type PanelProps = { readonly active: boolean; readonly children: ReactNode }

/**
 * Keeps what it has shown once, hidden and out of reach, so that it needn't be drawn anew. Until it is shown again no
 * edit of the design reaches it: each would lay out its graph.
 */
export function KeepMountedPanel({ active, children }: PanelProps) {
  const graph = use(GraphHostContext) ?? undefined
  const shown = useLastAnswer(active ? children : undefined)
  const shownGraph = useLastAnswer(active ? graph : undefined)
  if (shown === undefined) return null
  return (
    <div hidden={!active} inert={!active}>
      <GraphHostContext value={shownGraph ?? null}>{shown}</GraphHostContext>
    </div>
  )
}
