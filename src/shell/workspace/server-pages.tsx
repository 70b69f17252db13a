import type { ReactNode } from 'react'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { threadPath } from '#src/navigation/thread-paths.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { ScreenContexts, ServerCards, ServerChanges, ServerHealth } from '../routes/late-screens.ts'
import { ServerHome } from './server-home.tsx'
import { useWorkspace, type WorkspaceState } from './workspace-state.ts'

export function ServerCardsScreen() {
  const navigateTo = useNavigateTo()
  return (
    <ServerPage>
      {({ slots, me, admin, voice, sourcePlaceName, onOpenSourceMessage }, { _id }) => {
        const leaveFor = (path: string) => {
          voice.stopWatching()
          navigateTo(path)
        }
        return (
          <ServerCards
            key={_id}
            {...slots}
            serverId={_id}
            viewerId={me.id}
            canManageServer={admin}
            sourcePlaceName={sourcePlaceName}
            onOpenSourceMessage={onOpenSourceMessage}
            onOpenThread={id => leaveFor(threadPath(id))}
            onOpenProject={id => leaveFor(`/channels/${_id}/${id}`)}
          />
        )
      }}
    </ServerPage>
  )
}

export const ServerChangesScreen = () => (
  <ServerPage flag="changes">
    {({ slots, voice, can }, { _id }) => (
      <ServerChanges
        key={_id}
        {...slots}
        serverId={_id}
        canAddBots={can('can_create_bots')}
        onBeforeNavigate={voice.stopWatching}
      />
    )}
  </ServerPage>
)

export const ServerHealthScreen = () => (
  <ServerPage flag="health">
    {({ slots, voice, can, admin }, { _id }) => (
      <ServerHealth
        key={_id}
        {...slots}
        serverId={_id}
        canAddBots={can('can_create_bots')}
        canManage={admin}
        onBeforeNavigate={voice.stopWatching}
      />
    )}
  </ServerPage>
)

type ServerPageProps = {
  /** The page shows only while this feature is on. */
  readonly flag?: 'changes' | 'health'
  readonly children: (workspace: WorkspaceState, server: ServerView) => ReactNode
}

function ServerPage({ flag, children }: ServerPageProps) {
  const workspace = useWorkspace()
  if (!workspace) return null
  const { server, flags } = workspace
  if (!server || (flag && !flags.enabled[flag])) return <ServerHome />
  return <ScreenContexts>{children(workspace, server)}</ScreenContexts>
}
