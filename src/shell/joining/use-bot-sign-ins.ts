import type { Connector } from '#modules/connector/data.ts'
import { connector } from '#modules/connector/contract.ts'
import { connectorRecords } from '#modules/connector/records.ts'
import { backendUrl, callContract } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { ConnectorSource } from '#src/connectors/connector-source.ts'
import { openSignInPage } from '#src/connectors/open-sign-in-page.ts'
import { toConnectorView } from '#src/connectors/to-connector-view.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** The accounts that the bot of a place works with, to sign in to. */
export function useBotSignIns(placeId: string): ConnectorSource {
  const { client } = useModulesConnection()
  const { commands } = useRecords(connectorRecords)
  const view = useNativeView(connectorRecords, 'listForPlace', { placeId })
  const connectors = view.data

  /** Does something with the connector of this name, if it is still there, and reads them again. */
  const withConnector = (act: (id: string) => Promise<unknown>) => async (name: string) => {
    const id = connectors?.find(known => known.name === name)?.id
    if (id !== undefined) await act(id)
    await view.refresh()
  }
  return {
    items: connectors && toRows(connectors),
    onConnect: withConnector(async id => {
      const redirect = new URL(backendUrl('/connectors/callback'), location.href).href
      const { url } = await settleCommand(commands.startSignIn({ id, redirect }, { direct: true }))
      openSignInPage(url)
    }),
    onCheck: withConnector(id => settleCommand(commands.refresh({ id }, { direct: true }))),
    async onRefresh() {
      const latest = await callContract(client, connector, 'listForPlace', { placeId })
      await view.refresh()
      return toRows(latest)
    },
  }
}

const toRows = (connectors: readonly Connector[]) =>
  connectors.filter(({ status }) => status !== 'removed').map(toConnectorView)
