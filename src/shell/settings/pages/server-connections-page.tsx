import { ConnectorsSetting } from '#src/settings/connectors/connectors-setting.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export const ServerConnectionsPage = ({ workspace, server }: ServerPageProps) => (
  <ConnectorsSetting serverId={server._id} canEdit={workspace.admin} header={false} />
)
