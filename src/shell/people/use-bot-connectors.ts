import { connectorRecords } from '#modules/connector/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import type { ConnectorSource } from '#src/connectors/connector-source.ts'
import { useBotSignIns } from '../joining/use-bot-sign-ins.ts'

/** The accounts that a bot works with, to look after. */
export function useBotConnectors(placeId: string): ConnectorSource {
  const signIns = useBotSignIns(placeId)
  const { data } = useNativeView(connectorRecords, 'listForPlace', { placeId })
  const signsIn = (name: string) => data?.find(known => known.name === name)?.auth.kind === 'oauth'
  const shown = (rows: NonNullable<ConnectorSource['items']>) =>
    rows.map(row => ({ ...row, signedIn: row.signedIn && signsIn(row.name) }))
  return {
    ...signIns,
    items: signIns.items && shown(signIns.items),
    async onConnect(name) {
      const needsSignIn = signIns.items?.some(row => row.name === name && row.status === 'needs_sign_in')
      if (needsSignIn || signsIn(name)) return signIns.onConnect(name)
      await signIns.onCheck(name)
      return false
    },
    onRefresh: async () => shown(await signIns.onRefresh()),
  }
}
