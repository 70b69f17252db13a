import { useFirst, useGone } from '#src/lib/use-effects.ts'
import { markChannelCreated } from '#src/places/directory/created-channels.ts'
import { setProjectFocused } from '../workspace/panes.ts'
import type { DialogProps } from './dialog-props.ts'
import { NewProjectDialog } from './late-parts.ts'

/** Starts a project in the open server, or where somebody without one open wants to carry a conversation on. */
export function CreateProject({ request: { from }, workspace, onClose }: DialogProps<'createProject'>) {
  const { me, server, servers, welcomeSteps, navigate } = workspace
  const choices = useFirst(server ? [server] : from && servers) ?? []
  const [home] = choices
  useGone(
    servers.find(({ _id }) => _id === home?._id),
    onClose,
  )
  if (!home) return null
  const start = (projectId: string, serverId: string, isHere: boolean) => {
    welcomeSteps.mark('project')
    if (!isHere) return
    markChannelCreated(projectId)
    setProjectFocused(false) // that was for the last one, and this one begins with its chat
    navigate(`/channels/${serverId}/${projectId}`)
  }
  return (
    <NewProjectDialog
      servers={choices.map(({ _id: id, name }) => ({ id, name }))}
      viewerId={me.id}
      from={from}
      onStarted={start}
      onClose={onClose}
    />
  )
}
