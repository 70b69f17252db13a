import type { ModuleClient } from '#frontend/live/module-client.ts'
import { billing } from '#modules/billing/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import type { Grant } from '#modules/capability/data.ts'
import { callContract } from '#src/backend/backend.ts'

/** The relation of whoever has a seat to the server. */
export const SEAT = 'seat'
const CHAT_ONLY_PER_SEAT = 5
const USUAL_PRICE_CENTS = 3000

/** Seats that were given and paid for, and the room that they make for people who only chat. */
export type SeatCounts = {
  readonly held: number
  readonly paid: number
  readonly chatOnly: number
  readonly chatOnlyCap: number
}

export function countSeats(memberIds: readonly string[], holders: ReadonlySet<string>, paid: number): SeatCounts {
  const chatOnly = memberIds.filter(id => !holders.has(id)).length
  return { held: holders.size, paid, chatOnly, chatOnlyCap: CHAT_ONLY_PER_SEAT * paid }
}

export const seatHolders = (grants: readonly Pick<Grant, 'subject'>[]): ReadonlySet<string> =>
  new Set(grants.map(({ subject }) => subject.replace('user:', '')))

/** What one more seat costs. */
export type SeatCharge = {
  /** How many there are then. */
  readonly seats: number
  readonly priceCents: number
}

/** What the next seat costs as of now; nothing while one that is paid for is free. */
export async function readSeatCharge(client: ModuleClient, walletId: string): Promise<SeatCharge | undefined> {
  const [grants, { standing }] = await Promise.all([
    callContract(client, capability, 'list', { scopeId: walletId, object: walletId, relation: SEAT }),
    callContract(client, billing, 'walletStatus', { walletId }),
  ])
  const { count: paid = 0, priceCents } = standing?.seats ?? {}
  return grants.length < paid ? undefined : { seats: paid + 1, priceCents: priceCents ?? USUAL_PRICE_CENTS }
}
