import { ProjectWorkspace } from '../routes/late-screens.ts'
import { PlainConversation } from './plain-conversation.tsx'
import { useProjectScreen } from './project-screen.ts'
import { ServerHome } from './server-home.tsx'
import { useWorkspace, type WorkspaceState } from './workspace-state.ts'
import type { OpenChannel } from '../place/place-state.ts'

/** The open channel: a project's workspace, or the conversation of any other channel and of a direct chat. */
export function ChannelScreen() {
  const workspace = useWorkspace()
  if (!workspace) return null
  const { channel, dm, pendingSends } = workspace
  if (!channel) return <ServerHome />
  return channel.bot_project ? (
    <ProjectScreen key={channel._id} channel={channel} workspace={workspace} />
  ) : (
    <PlainConversation key={channel._id} channel={channel} isDm={dm !== undefined} queue={pendingSends} />
  )
}

type ProjectScreenProps = { readonly channel: OpenChannel; readonly workspace: WorkspaceState }
const ProjectScreen = ({ channel, workspace }: ProjectScreenProps) => (
  <ProjectWorkspace {...workspace.slots} {...useProjectScreen(channel, workspace)} />
)
