import type { Connector } from '#modules/connector/data.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { openSecureLink } from '#src/backend/open-secure-link.ts'
import { isSameConnector, toConnectorName } from '#src/connectors/connector-name.ts'
import type { ConnectorRowData, ConnectorSource } from '#src/connectors/connector-source.ts'
import { useServerConnectors } from '#src/connectors/use-server-connectors.ts'
import { searchConnectorDirectory } from './search-connector-directory.ts'

const STATUSES: Readonly<Record<Connector['status'], ConnectorRowData['status']>> = {
  connected: 'ready',
  needsSignIn: 'needs_sign_in',
  failing: 'failed',
  removed: 'failed',
}

/** A server's connectors, and what a list of them can do. */
export function useServerConnectorSource(serverId: string): ConnectorSource {
  const server = useServerConnectors(serverId)
  const { ready, connectors } = server

  /** One that was just added may not be in the list yet. */
  const find = async (name: string) => {
    const named = (known: Connector) => isSameConnector(known.name, name)
    return connectors.find(named) ?? (await server.read()).find(named)
  }
  return {
    items: ready ? connectors.map(toConnectorView) : undefined,
    onSearch: searchConnectorDirectory,
    onDiscoverAgent: server.discoverAgent,
    async onAdd({ name: typed, ...connector }, settings) {
      const name = toConnectorName(typed)
      if (!name) throw new Error('Give the connector a name.')
      await server.add({ name, ...connector }, settings)
    },
    async onConnect(name) {
      const known = await find(name)
      if (!known) return false
      const { id, protocol, auth, status } = known
      if (protocol === 'a2a' || (auth.kind !== 'oauth' && status !== 'needsSignIn')) {
        await server.refresh(id)
        return false
      }
      const page = await server.signIn(id, connectorOAuthReturnUrl(id))
      if (!openSecureLink(page)) throw new Error('The sign-in page isn’t safe to open.')
      return true
    },
    async onCheck(name) {
      const known = await find(name)
      if (known) await server.refresh(known.id)
    },
    async onRemove(name) {
      const known = await find(name)
      if (known) await server.remove(known.id)
    },
    onRefresh: async () => (await server.read()).map(toConnectorView),
  }
}

/** Where the service sends a person back to who has signed in. */
const connectorOAuthReturnUrl = (id: string) =>
  new URL(backendAddress(`/api/connector-oauth?id=${encodeURIComponent(id)}`), location.href).href

const toConnectorView = (connector: Connector): ConnectorRowData => {
  const { name, url, protocol = 'mcp', status, error, tools, agentCard } = connector
  return {
    name,
    url,
    protocol,
    status: STATUSES[status],
    tools: tools.map(tool => ({ name: tool.name, description: tool.description })),
    signedIn: status === 'connected',
    ...(agentCard && { agentCard }),
    ...(error && { error }),
  }
}
