import { Button } from '#design/button/button.tsx'
import type { ResourceCommandsGateway } from '../../views/runtime/resource-commands.ts'
import { catalogOf, liveCommands } from '../testing/live-commands.ts'
import { ResourceCommandsPanel } from './resource-commands-panel.tsx'

const panel = (gateway: ResourceCommandsGateway) => (
  <ResourceCommandsPanel
    nodeId="db"
    name="Sightings"
    gateway={gateway}
    connectionAction={
      <Button variant="outline" size="small">
        Open Cloudflare connection
      </Button>
    }
    onClose={() => {}}
  />
)

const signedOut = Object.assign(new Error('Sign in to this infrastructure connection first.'), { code: 'FORBIDDEN' })

export const examples = {
  'what can be done': panel(liveCommands()),
  'a change': panel(liveCommands({ list: () => liveCommands().list('db', 'hook', 0) })),
  'not signed in': panel(liveCommands({ list: () => Promise.reject(signedOut) })),
  'nothing can be done': panel(
    liveCommands({
      list: async () =>
        catalogOf([], {
          available: false,
          reason: 'This connection offers no commands.',
          unavailable: [{ id: 'namespaces.keys.list', reason: 'schema_unavailable' }],
        }),
    }),
  ),
}
