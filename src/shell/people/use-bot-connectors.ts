import { connectorRecords } from '#modules/connector/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import type { ConnectorSource } from '../joining/bot-parts.ts'
import { useBotSignIns } from '../joining/use-bot-sign-ins.ts'

/** The accounts that a bot works with, to look after. */
export function useBotConnectors(placeId: string): ConnectorSource {
  const signIns = useBotSignIns(placeId)
  const { data } = useNativeView(connectorRecords, 'listForPlace', { placeId })
  const signsIn = (name: string) => data?.find(known => known.name === name)?.auth.kind === 'oauth'
  const shown = (rows: NonNullable<ConnectorSource['items']>) =>
    rows.map(row => ({
      ...row,
      status: row.status === 'unknown' ? ('failed' as const) : row.status,
      signedIn: row.signedIn && signsIn(row.name),
    }))
  return {
    ...signIns,
    items: signIns.items && shown(signIns.items),
    onConnect(name) {
      const needsSignIn = signIns.items?.some(row => row.name === name && row.status === 'needs_sign_in')
      return needsSignIn || signsIn(name) ? signIns.onConnect(name) : signIns.onCheck(name)
    },
    onRefresh: async () => shown(await signIns.onRefresh()),
  }
}
