import type { Connector } from '#modules/connector/data.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { isSameConnector, toConnectorName } from '#src/connectors/connector-name.ts'
import type { ConnectorSource } from '#src/connectors/connector-source.ts'
import { openSignInPage } from '#src/connectors/open-sign-in-page.ts'
import { toConnectorView } from '#src/connectors/to-connector-view.ts'
import { useServerConnectors } from '#src/connectors/use-server-connectors.ts'
import { searchConnectorDirectory } from './search-connector-directory.ts'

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
      const name = connectorNameKey(typed)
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
      openSignInPage(await server.signIn(id, connectorOAuthReturnUrl(id)))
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

/** The name that a typed one is stored under. */
export const connectorNameKey = toConnectorName

/** Where the service sends a person back to who has signed in. */
export const connectorOAuthReturnUrl = (id: string) =>
  new URL(backendAddress(`/api/connector-oauth?id=${encodeURIComponent(id)}`), location.href).href
