import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { billingRecords } from '#modules/billing/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { currentProfileId, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { billingReturnUrl, openPaymentPage } from '../billing/payment-page.ts'
import { serverWalletId } from '../billing/wallet-id.ts'
import { readSeatCharge, SEAT, type SeatCharge } from './seat-counts.ts'
import { type SeatOffer, useGiveSeat } from './use-give-seat.tsx'

const NOW = { direct: true }
const YEARLY_CENTS = 30_000

/** Gives seats of a server and takes them back. The dialog goes into the page. */
export function useSeatCommands(serverId: string) {
  const scopeId = serverWalletId(serverId)
  const { client } = useModulesConnection()
  const billing = useRecords(billingRecords).commands
  const rights = useRecords(capabilityRecords).commands
  const keyed = useKeyed()
  const seatOf = (memberId: string) => ({ scopeId, object: scopeId, relation: SEAT, subject: `user:${memberId}` })

  const prepare = (): Promise<SeatOffer | undefined> =>
    toastFailure(readSeatCharge(client, scopeId).then(charge => ({ charge })))

  /** After the server changed hands there is no card on file. Once somebody has paid with theirs, a seat is free. */
  async function pay({ seats: quantity, priceCents }: SeatCharge) {
    const plan = priceCents >= YEARLY_CENTS ? 'business-yearly' : 'business'
    const order = {
      buyer: currentProfileId() ?? '',
      payer: scopeId,
      plan,
      quantity,
      returnUrl: billingReturnUrl(),
    } as const
    const send = (requestId: string) => settleCommand(billing.seatCheckout(order, { ...NOW, requestId }))
    if (openPaymentPage((await keyed('pay', send, { sent: order })).url))
      defaultToaster('Pay with your card in your browser, then give the seat.')
  }

  /** Another may have given or bought a seat meanwhile: nobody pays what they haven't agreed to. */
  async function give(memberId: string, { charge: agreed }: SeatOffer): Promise<SeatOffer | undefined> {
    const charge = await readSeatCharge(client, scopeId)
    if (charge) {
      if (charge.seats !== agreed?.seats || charge.priceCents !== agreed.priceCents) return { charge }
      try {
        await settleCommand(billing.setSeats({ payer: scopeId, quantity: charge.seats }, NOW))
      } catch (failure) {
        if (errorCodeOf(failure) !== 'NEEDS_SAVED_CARD') throw failure
        await pay(charge)
        return undefined
      }
    }
    await settleCommand(rights.grant(seatOf(memberId), NOW))
    return undefined
  }

  const { dialog, ask } = useGiveSeat({
    prepare,
    give: (memberId, offer) => toastFailure(give(memberId, offer), "Couldn't give the seat."),
  })
  return {
    dialog,
    ask,
    takeBack: (memberId: string) =>
      toastFailure(settleCommand(rights.revoke(seatOf(memberId), NOW)), "Couldn't take the seat back."),
  }
}
