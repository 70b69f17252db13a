import type { WalletView } from '#modules/billing/data.ts'
import { walletKindOf } from '../billing/wallet-id.ts'
import { normalizeAutoTopUp, type TopUp } from '../credits/auto-top-up.ts'

/** What the panel of a wallet shows. */
export type WalletModel = {
  readonly kind: ReturnType<typeof walletKindOf>
  /** None when it can't be read. */
  readonly balanceMicros: number | null
  /** Credits that can't be used yet. */
  readonly pendingMicros: number
  readonly adds: readonly CreditsAdd[]
  readonly use: readonly WalletUser[]
  readonly usedMicros?: number
  readonly topUp?: TopUp
  /** Its seats are paid for. */
  readonly business: boolean
  readonly plan?: string
  readonly seats?: number
}
export type CreditsAdd = Pick<WalletView['adds'][number], 'micros' | 'at' | 'how' | 'pendingUntil'> & {
  readonly key: string
  readonly by: string
}
/** `key` names them to whoever sets limits. */
export type WalletUser = { readonly key: string; readonly name: string; readonly usedMicros: number }

export function walletModel(wallet: WalletView, nameOf: (personId: string) => string): WalletModel {
  const { walletId, standing, balanceMicros, pendingMicros, adds } = wallet
  const kind = walletKindOf(walletId)
  return {
    kind,
    balanceMicros,
    pendingMicros,
    adds: adds.map(({ eventId, by, micros, at, how, pendingUntil }) => ({
      key: eventId,
      by: nameOf(by),
      micros,
      at,
      how,
      pendingUntil,
    })),
    use: (standing?.byPerson ?? []).map(({ person, usedMicros }) => ({
      key: `user:${person}`,
      name: nameOf(person),
      usedMicros,
    })),
    usedMicros: standing?.credits?.usedMicros,
    topUp: normalizeAutoTopUp(standing?.autoTopUp),
    business: kind === 'server' && Boolean(standing?.seats),
    plan: standing?.plan,
    seats: standing?.seats?.count,
  }
}

/** What no person's own use explains. */
export const otherUse = ({ use, usedMicros = 0 }: Pick<WalletModel, 'use' | 'usedMicros'>): number =>
  Math.max(0, usedMicros - use.reduce((sum, user) => sum + user.usedMicros, 0))
