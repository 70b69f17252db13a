import { billingRecords } from '#modules/billing/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { serverWalletId } from '../billing/wallet-id.ts'
import { readSeatCharge, SEAT } from './seat-counts.ts'
import { type SeatOffer, useGiveSeat } from './use-give-seat.tsx'

const NOW = { direct: true }

/** Gives seats of a server and takes them back. The dialog goes into the page. */
export function useSeatCommands(serverId: string) {
  const scopeId = serverWalletId(serverId)
  const { client } = useModulesConnection()
  const billing = useRecords(billingRecords).commands
  const rights = useRecords(capabilityRecords).commands
  const seatOf = (memberId: string) => ({ scopeId, object: scopeId, relation: SEAT, subject: `user:${memberId}` })

  const prepare = (): Promise<SeatOffer | undefined> =>
    toastFailure(readSeatCharge(client, scopeId).then(charge => ({ charge })))

  /** Another may have given or bought a seat meanwhile: nobody pays what they haven't agreed to. */
  async function give(memberId: string, { charge: agreed }: SeatOffer): Promise<SeatOffer | undefined> {
    const charge = await readSeatCharge(client, scopeId)
    if (charge) {
      if (charge.seats !== agreed?.seats || charge.priceCents !== agreed.priceCents) return { charge }
      await settleCommand(billing.setSeats({ payer: scopeId, quantity: charge.seats }, NOW))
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
