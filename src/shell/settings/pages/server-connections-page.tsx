import { useState, useSyncExternalStore, type ReactNode } from 'react'
import { createServerGitHub } from '#src/projects/repository-picker/server-github.ts'
import { ConnectorsSetting } from '#src/settings/connectors/connectors-setting.tsx'
import { ServerConnectionsSetting } from '#src/settings/server/server-connections-setting.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export const ServerConnectionsPage = ({ workspace, server }: ServerPageProps) => (
  <ServerGitHubConnections
    server={server}
    viewerId={workspace.me.id}
    onGithub={() => workspace.setDialog({ kind: 'github' })}
  >
    <ConnectorsSetting serverId={server._id} canEdit={workspace.admin} header={false} />
  </ServerGitHubConnections>
)

type GitHubProps = Pick<ServerPageProps, 'server'> & {
  readonly viewerId: string
  readonly onGithub: () => void
  readonly children: ReactNode
}

/** Names the organization that the server is connected to, once that is known. */
export function ServerGitHubConnections({ server, viewerId, onGithub, children }: GitHubProps) {
  const [github] = useState(() => createServerGitHub(server._id, viewerId))
  const { phase, organization } = useSyncExternalStore(github.subscribe, github.getSnapshot)
  return (
    <ServerConnectionsSetting githubOrganization={phase === 'error' ? undefined : organization} onGithub={onGithub}>
      {children}
    </ServerConnectionsSetting>
  )
}
