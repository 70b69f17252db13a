import { useState, useSyncExternalStore } from 'react'
import { createServerGitHub } from '#src/projects/repository-picker/server-github.ts'
import { ConnectorsSetting } from '#src/settings/connectors/connectors-setting.tsx'
import { ServerConnectionsSetting } from '#src/settings/server/server-connections-setting.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export function ServerConnectionsPage({ workspace, server }: ServerPageProps) {
  const { me, admin, setDialog } = workspace
  const [github] = useState(() => createServerGitHub(server._id, me.id))
  const { phase, organization } = useSyncExternalStore(github.subscribe, github.getSnapshot)
  return (
    <ServerConnectionsSetting
      github={phase === 'error' ? 'Couldn’t load GitHub' : organization}
      onGithub={() => setDialog({ kind: 'github' })}
    >
      <ConnectorsSetting serverId={server._id} canEdit={admin} header={false} />
    </ServerConnectionsSetting>
  )
}
