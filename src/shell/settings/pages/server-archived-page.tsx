import { closeSettings } from '#src/navigation/settings-location.ts'
import { ArchivedProjectsSetting } from '#src/settings/server/archived-projects-setting.tsx'
import { useArchiveProject } from '../../place-menus/use-archive-project.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

export function ServerArchivedPage({ workspace, server }: ServerPageProps) {
  const { guest, admin, can, navigate, askToDeleteProject } = workspace
  const { _id: serverId, channels } = server
  const archive = useArchiveProject(serverId)
  return (
    <ArchivedProjectsSetting
      projects={channels.flatMap(({ _id: id, name, topic, bot_archived: isArchived }) =>
        isArchived ? { id, name, topic } : [],
      )}
      onOpen={id => {
        closeSettings()
        navigate(`/channels/${serverId}/${id}`)
      }}
      onRestore={guest ? undefined : id => archive(id, false)}
      onDelete={
        admin && can('can_create_projects')
          ? (id, name) => {
              closeSettings()
              askToDeleteProject(serverId, id, name)
            }
          : undefined
      }
    />
  )
}
