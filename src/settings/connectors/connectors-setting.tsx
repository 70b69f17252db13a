import { ConnectorList } from '#src/connectors/list/connector-list.tsx'
import { useServerConnectorSource } from './use-server-connector-source.ts'

type ConnectorsSettingProps = {
  readonly serverId: string
  /** The viewer may change the server. */
  readonly canEdit: boolean
  readonly header?: boolean
}

/** The outside tools that a server's threads and bots may call. */
export const ConnectorsSetting = ({ serverId, canEdit, header }: ConnectorsSettingProps) => (
  <div data-setting="server-connectors">
    <ConnectorList connectors={useServerConnectorSource(serverId)} disabled={!canEdit} header={header} />
  </div>
)
