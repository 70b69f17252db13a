import { billingRecords } from '#modules/billing/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { billingReturnUrl, openPaymentPage, PAGE_FAILED } from '../billing/payment-page.ts'
import { serverWalletId } from '../billing/wallet-id.ts'
import { type SeatPlan, ServerKindSetting } from './server-kind-setting.tsx'
import { paysForServer, type SeatServer } from './use-server-seats.ts'

type ServerKindProps = {
  readonly server: SeatServer & Pick<ServerView, 'visibility'>
  readonly viewerId: string
}

/** A server's kind. Of a community server only its owner sees it. */
export function ServerKind({ server, viewerId }: ServerKindProps) {
  const { commands } = useRecords(billingRecords)
  const keyed = useKeyed()
  const { _id: id, kind = 'community', kind_ends_at: endsAt, visibility, owner_id: ownerId } = server
  if (kind === 'community' && ownerId !== viewerId) return null

  const pay = async (plan: SeatPlan) => {
    const order = { buyer: viewerId, payer: serverWalletId(id), plan, quantity: 1, returnUrl: billingReturnUrl() }
    const send = (requestId: string) => settleCommand(commands.seatCheckout(order, { direct: true, requestId }))
    const page = await toastFailure(keyed('pay', send, { sent: order }), PAGE_FAILED)
    if (page) openPaymentPage(page.url)
  }
  return (
    <ServerKindSetting
      kind={kind}
      endsAt={endsAt}
      isPublic={visibility === 'public'}
      mayPay={paysForServer(server, viewerId)}
      onPay={plan => void pay(plan)}
    />
  )
}
