import { useState } from 'react'
import { shop } from '../../testing/designs.ts'
import { GraphHostContext } from '../runtime/graph/graph-host.ts'
import type { ViewsGateway } from '../runtime/views-gateway.ts'
import { liveGateway, mapView, sightingsView } from '../testing/live-views.ts'
import { InfrastructureViewsWorkspace } from './infrastructure-views-workspace.tsx'
import type { ResourceChoice, ViewsWorkspaceProps } from './views-workspace-props.ts'

const choices: readonly ResourceChoice[] = [
  { id: 'db', name: 'sightings-db', title: 'Database', icon: 'database', group: 'Storage' },
  { id: 'api', name: 'tidepool-api', title: 'Service', secondary: 'api', icon: 'server', group: 'Compute' },
]

type ExampleProps = Partial<ViewsWorkspaceProps> & { readonly start?: string }

/** The workspace with a way through it. */
export function ExampleWorkspace({ start, ...own }: ExampleProps) {
  const [activeId, setActiveId] = useState(start)
  const [selected, setSelected] = useState<string | undefined>('db')
  const graph = { graph: shop, selected, onSelect: setSelected, onOpen: () => setActiveId('@node') }
  return (
    <GraphHostContext value={graph}>
      <div style={{ height: 640 }}>
        <InfrastructureViewsWorkspace
          gateway={live}
          selected={selected}
          activeId={activeId}
          onOpen={setActiveId}
          readOnly={false}
          dataView={{ choices, onOpen: setSelected }}
          {...own}
        >
          The graph
        </InfrastructureViewsWorkspace>
      </div>
    </GraphHostContext>
  )
}

const live = liveGateway(undefined, {
  onGenerate: async () => ({ view: { ...sightingsView, id: 'generated', title: 'Birds by hour' }, revision: 4 }),
})

/** As it is while nothing reads live resources. */
const refusing: ViewsGateway = {
  ...liveGateway(),
  onRead: async () => {
    throw new Error('Live surface readings are not available in this workspace yet.')
  },
}

const outdated: ViewsGateway = {
  ...live,
  value: { ...live.value, contracts: { [mapView.id]: { protocol: '0.9' } } },
}

export const examples = {
  'the graph': <ExampleWorkspace />,
  'a view': <ExampleWorkspace start="sightings" />,
  'a view with a graph': <ExampleWorkspace start="map" />,
  'a request': <ExampleWorkspace start="@generate" />,
  'nothing to read': <ExampleWorkspace gateway={refusing} start="sightings" />,
  'a view of another catalog': <ExampleWorkspace gateway={outdated} start="map" />,
}
