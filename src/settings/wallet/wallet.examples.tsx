import type { WalletView } from '#modules/billing/data.ts'
import { sampleStanding } from '../plan/plan.examples.tsx'
import { AddWalletCreditsDialog } from './add-wallet-credits-dialog.tsx'
import { SpendLimitDialog } from './spend-limit-dialog.tsx'
import { walletModel } from './wallet-model.ts'
import { WalletPanelView } from './wallet-panel-view.tsx'

const DOLLAR = 1_000_000
const AT = Date.parse('2026-11-27T12:00:00.000Z')
const NEVER = Date.parse('2126-11-27T12:00:00.000Z')
const nothing = () => {}

export const sampleWallet = (walletId: string, balanceMicros: number | null, seats?: number): WalletView => ({
  walletId,
  balanceMicros,
  pendingMicros: 20 * DOLLAR,
  adds: [
    { eventId: 'e2', walletId, by: 'Mara', micros: 20 * DOLLAR, at: AT, how: 'moved', pendingUntil: NEVER },
    { eventId: 'e1', walletId, by: 'Jonas', micros: 40 * DOLLAR, at: AT, how: 'bought' },
  ],
  standing: {
    ...sampleStanding(15 * DOLLAR, { plan: 'business' }),
    byPerson: [{ person: 'Jonas', usedMicros: 3 * DOLLAR }],
    seats: seats === undefined ? null : { count: seats, priceCents: 3000, nextBillCents: null, nextBillAt: null },
  },
})

const panel = (wallet?: WalletView, error?: string) => (
  <WalletPanelView
    wallet={wallet && walletModel(wallet, id => id)}
    error={error}
    busy={false}
    onAdd={nothing}
    onTopUp={nothing}
    onLimit={nothing}
    onRetry={nothing}
  />
)

export const examples = {
  loading: panel(),
  unreadable: panel(undefined, "harborloom can't show this wallet right now."),
  'of a business server': panel(sampleWallet('server:s1', 30 * DOLLAR, 3)),
  'of a project that owes': panel(sampleWallet('project:p1', -2.5 * DOLLAR)),
  'of a bot, empty': panel({ ...sampleWallet('bot:b1', 0), adds: [], standing: null }),
}

export const coveringExamples = {
  'adding credits': <AddWalletCreditsDialog open name="this server" onOpenChange={nothing} onAdd={nothing} />,
  'a limit': <SpendLimitDialog name="Jonas" hint="How much they can draw." onClose={nothing} onSave={nothing} />,
}
