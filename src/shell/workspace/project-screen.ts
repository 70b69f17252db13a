import { useCallback, useMemo } from 'react'
import { channelRecords } from '#modules/channel/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { isApplyingFollow } from '#src/agent/following/applying.ts'
import { followingState } from '#src/agent/following/follow-stores.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { markText } from '#src/places/marks/stored-mark.ts'
import type { ProjectWorkspaceProps } from '#src/projects/workspace/project-workspace-props.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { ProjectInfrastructure, WalletPanel } from '../routes/late-screens.ts'
import type { OpenChannel } from '../place/place-state.ts'
import { savePanelWidth } from './panel-widths.ts'
import type { WorkspaceState } from './workspace-state.ts'

/** What a project's workspace is given of the channel that it belongs to. */
export function useProjectScreen(channel: OpenChannel, workspace: WorkspaceState): ProjectWorkspaceProps {
  const { server, audience, me, admin, guest, can, saveEdit, askToDeleteProject } = workspace
  const { _id: id, name, topic, mark } = channel
  const projects = useRecords(projectRecords).commands
  const channels = useRecords(channelRecords).commands
  const serverId = server?._id

  const humanAssignees = useMemo(
    () => audience.map(person => ({ id: person.id, name: shownName(person), kind: 'human' as const })),
    [audience],
  )
  const onRename = useCallback(
    async (next: string) => {
      await settleCommand(projects.rename({ id, name: next }, { replaces: { name } }))
      if (!serverId) return
      const failure = `Couldn't rename the channel #${name}.`
      const renamed = settleCommand(channels.rename({ id, serverId, name: next })).catch((error: unknown) => {
        // Not everybody who may rename the project may also rename its channel.
        if (errorCodeOf(error) !== 'NOT_ALLOWED') throw new Error(failure, { cause: error })
      })
      await toastFailure(renamed, failure)
    },
    [projects, channels, id, serverId, name],
  )
  const onMark = useCallback(
    (next: PlaceMark | undefined) =>
      saveEdit(
        id,
        next,
        () => settleCommand(channels.configure({ id, serverId: serverId ?? '', mark: markText(next) })),
        "Couldn't change the icon.",
      ),
    [saveEdit, channels, id, serverId],
  )
  const onDelete = useCallback(
    () => askToDeleteProject(serverId ?? '', id, name),
    [askToDeleteProject, serverId, id, name],
  )
  return {
    groupId: id,
    serverId,
    viewerId: me.id,
    name,
    purpose: topic,
    archived: channel.bot_archived ?? false,
    canManageServer: admin,
    canCreateProjects: can('can_create_projects'),
    humanAssignees,
    mark,
    ...(serverId && !guest && { onMark }),
    onRename,
    ...(serverId && admin && can('can_create_projects') && { onDelete }),
    split: { share: usePreferences().panelWidths.projectSplit, onShare: saveSplit, isFollowing: isApplyingFollow },
    sourcePlaceName: workspace.sourcePlaceName,
    onOpenSourceMessage: workspace.onOpenSourceMessage,
    ...(workspace.flags.enabled.infrastructure && { Infrastructure: ProjectInfrastructure }),
    Wallet: WalletPanel,
  }
}

/** In percent. Whoever follows somebody keeps the share from before. */
const saveSplit = (share: number) => savePanelWidth('projectSplit', share, followingState.get() === null)
