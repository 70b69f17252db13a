import { serverWalletId } from '#src/settings/billing/wallet-id.ts'
import { ServerSeats } from '#src/settings/seats/server-seats.tsx'
import { WalletPanel } from '#src/settings/wallet/wallet-panel.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export const ServerWalletPage = ({ workspace, server }: ServerPageProps) => (
  <>
    <ServerSeats server={server} viewerId={workspace.me.id} place="wallet" />
    <WalletPanel walletId={serverWalletId(server._id)} />
  </>
)
