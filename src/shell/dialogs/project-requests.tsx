import { NameDialog } from '#src/forms/name-dialog.tsx'
import { getPreferences } from '#src/host/preferences/preferences.ts'
import { markChannelCreated } from '#src/places/directory/created-channels.ts'
import { createProject } from './create-project.ts'
import type { DialogProps } from './dialog-props.ts'

const MAX_NAME_CHARS = 100

/** Starts a project in the open server, or where somebody without one open wants to carry a conversation on. */
export function CreateProject({ request: { from }, workspace, onClose }: DialogProps<'createProject'>) {
  const { server, servers, welcomeSteps, navigate } = workspace
  const home = server ?? (from && servers[0])
  if (!home) return null
  const create = async (name: string) => {
    const { projectDefaults: defaults } = getPreferences()
    const projectId = await createProject({ serverId: home._id, name, purpose: name, from, defaults })
    welcomeSteps.mark('project')
    markChannelCreated(projectId)
    navigate(`/channels/${home._id}/${projectId}`)
  }
  return (
    <NameDialog
      title="New project"
      description={from && `Starts from ${from.name}. The coordinator reads it first.`}
      initial={from?.projectName}
      placeholder="My next project"
      maxLength={MAX_NAME_CHARS}
      action="Create project"
      onSubmit={create}
      onClose={onClose}
    />
  )
}
