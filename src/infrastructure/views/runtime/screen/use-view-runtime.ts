import { use, useEffect, useMemo, useRef, useState } from 'react'
import { useSteady } from '#src/lib/use-steady.ts'
import { useStore } from '#src/lib/use-store.ts'
import { viewComponentIssues } from '../../format/data-issues.ts'
import type { ViewHost } from '../actions/open-view.ts'
import { GraphHostContext } from '../graph/graph-host.ts'
import { componentReadingStates } from '../readings/component-reading-states.ts'
import { shownStates } from './component-states.ts'
import { mountView } from './mount-view.ts'
import { createViewRuntime } from './view-runtime.ts'

/** An open view, with its data as they are now. A preview has none. */
export function useViewRuntime(definition: string, host: ViewHost) {
  const { draft, revision } = host
  const graph = use(GraphHostContext)
  const surroundings = useSteady({ host: () => host, graph: () => graph })
  const [runtime] = useState(() => createViewRuntime(definition, surroundings))
  const { view, surfaceMessages } = runtime

  const element = useRef<HTMLElement>(null)
  useEffect(() => {
    if (draft || !element.current) return undefined
    return mountView(element.current, runtime, revision)
  }, [runtime, revision, draft])

  const readings = useStore(runtime.readings)
  const refresh = useStore({ get: runtime.readings.getRefresh, subscribe: runtime.readings.subscribe })
  const form = useStore(runtime.form)
  const state = useStore(runtime.state)

  const messages = useMemo(() => surfaceMessages(readings, form, draft), [surfaceMessages, readings, form, draft])
  const issues = useMemo(() => viewComponentIssues(view), [view])
  const components = useMemo(() => componentReadingStates(view, readings), [view, readings])
  const componentStates = useMemo(() => shownStates(components, issues, draft), [components, issues, draft])
  return {
    view,
    element,
    readings,
    refresh,
    form,
    state,
    messages,
    components,
    componentStates,
    controls: runtime.controls,
  }
}
