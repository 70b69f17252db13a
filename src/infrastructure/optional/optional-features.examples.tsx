import { liveGateway } from '../views/testing/live-views.ts'
import { ExampleWorkspace } from '../views/workspace/infrastructure-views-workspace.examples.tsx'
import { ResourceCommandsPanel } from './resource-commands/resource-commands-panel.tsx'
import { liveCommands } from './testing/live-commands.ts'
import { lookupGateway } from './testing/lookup-views.ts'

export const examples = {
  'a relay key': <ExampleWorkspace gateway={lookupGateway()} start="relay" />,
  'an image': <ExampleWorkspace gateway={lookupGateway()} start="image" />,
  'commands of a resource': (
    <ExampleWorkspace
      gateway={liveGateway(undefined, { commands: liveCommands() })}
      start="sightings"
      commandsPanel={props => <ResourceCommandsPanel {...props} />}
    />
  ),
}
