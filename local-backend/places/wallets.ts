import type { OutputOf } from '#core/schema.ts'
import { billing as contract } from '#modules/billing/contract.ts'
import type { AutoTopUp, PlanView, Standing, WalletAdd, WalletView } from '#modules/billing/data.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import { timeAfter } from '../server/fields.ts'
import type { Store } from '../server/store.ts'

const DOLLAR = 1_000_000
export const dollarsOf = (micros: number) => `$${(micros / DOLLAR).toFixed(2).replace(/\.00$/, '')}`
const HOUR_MS = 3_600_000

/** What an AI unit and a second of a sandbox cost. */
const NEURON_MICROS = 11
const SECOND_MICROS = 100_000 / 3600
/** What everybody with a verified address may use before they pay anything. */
const STARTER_MICROS = 2 * DOLLAR

export const PLANS = {
  free: {
    name: 'Free',
    price: 'Free',
    monthly: 0,
    includes: ['$2 of credits to begin with', 'Chat, calls and projects'],
  },
  pro: { name: 'Pro', price: '$20 a month', monthly: 20 * DOLLAR, includes: ['$20 of credits each month'] },
  max: { name: 'Max', price: '$100 a month', monthly: 100 * DOLLAR, includes: ['$100 of credits each month'] },
  business: { name: 'Business', price: '$30 a seat each month', monthly: 20 * DOLLAR, includes: [] },
  'business-yearly': { name: 'Business', price: '$300 a seat each year', monthly: 20 * DOLLAR, includes: [] },
} as const

export type PlanId = keyof typeof PLANS

/** Who pays: a person, or the people of a server, a project or a bot together. */
export type Wallet = {
  readonly id: string
  readonly plan: PlanId
  /** Credits that were bought and aren't used yet. */
  readonly boughtMicros: number
  readonly starterSpentMicros: number
  readonly seats?: number
  /** Whose card was kept for automatic top-ups. */
  readonly cardOf?: string
  /** It can't be charged again. */
  readonly cardExpired?: boolean
  readonly paymentFailed?: PlanView['paymentFailed']
  readonly autoTopUp?: OutputOf<typeof AutoTopUp>
  /** The month in which that bought something last. */
  readonly toppedUpIn?: string
}

type Use = {
  readonly month: string
  readonly person: string
  readonly model?: string
  readonly source?: string
  readonly aiNeurons: number
  readonly sandboxSeconds: number
}

const wallets = (store: Store) => store.table<Wallet>('wallets')
const additions = (store: Store) => store.table<WalletAdd>('walletAdds')
const uses = (store: Store, walletId: string) => store.table<Use>(`walletUses ${walletId}`)

export const walletOf = (store: Store, id: string): Wallet =>
  wallets(store).get(id) ?? { id, plan: 'free', boughtMicros: 0, starterSpentMicros: 0 }

export function changeWallet({ store }: Change, id: string, fields: Partial<Wallet>): Wallet {
  const changed = { ...walletOf(store, id), ...fields }
  wallets(store).put(id, changed)
  return changed
}

/** A card stays its owner's: once they no longer see to a wallet, it pays nothing there. */
export function letCardGo(change: Change, walletId: string) {
  const { autoTopUp } = walletOf(change.store, walletId)
  const offReason = 'Off, because whoever gave the card no longer pays here.'
  changeWallet(change, walletId, {
    cardOf: undefined,
    cardExpired: undefined,
    ...(autoTopUp?.enabled && { autoTopUp: { ...autoTopUp, enabled: false, offReason } }),
  })
}

type Adding = Omit<WalletAdd, 'at' | 'pendingUntil'> & { readonly holdHours?: number | undefined }

export const wasAdded = (store: Store, eventId: string) => additions(store).get(eventId) !== undefined

/** Adds credits, once for each event. */
export function addCredits(change: Change, { holdHours = 0, ...adding }: Adding) {
  const { store, now, publish } = change
  const { walletId, by: person, eventId, micros, how } = adding
  if (wasAdded(store, eventId)) return
  const at = Date.parse(now)
  const added = { ...adding, at, ...(holdHours > 0 && { pendingUntil: at + holdHours * HOUR_MS }) }
  additions(store).put(eventId, added)
  changeWallet(change, walletId, { boughtMicros: walletOf(store, walletId).boughtMicros + micros })
  if (how === 'moved') publish(contract, 'creditsMoved', added)
  else publish(contract, 'eventTaken', { eventId, person, type: 'credits.bought', mail: null })
}

/** Gives what is left of the credits that were added back to who added them, the newest first. */
export function giveBack(change: Change, walletId: string) {
  const { store, newId } = change
  let left = walletOf(store, walletId).boughtMicros
  if (left <= 0) return
  changeWallet(change, walletId, { boughtMicros: 0 })
  for (const { by, micros: added } of additionsTo(store, walletId).reverse()) {
    const micros = Math.min(added, left)
    left -= micros
    if (micros > 0 && accounts(store).get(by))
      addCredits(change, { eventId: newId(), walletId: by, by, micros, how: 'moved' })
  }
}

type Counted = Omit<Use, 'month'> & { readonly payer: string }

/** Counts what something cost: first against the plan's own credits, then against those that were bought. */
export function countUse(change: Change, { payer, ...use }: Counted) {
  const { store, now, newId, publish } = change
  const before = walletOf(store, payer)
  const cost = costOf(use)
  const monthlyLeft = Math.max(0, monthlyOf(before) - usedOf(store, payer, now))
  const overMonthly = Math.max(0, cost - monthlyLeft)
  const starter = Math.min(overMonthly, starterLeft(store, before) ?? 0)
  const stepId = newId()
  uses(store, payer).put(stepId, { ...use, month: monthOf(now) })
  changeWallet(change, payer, {
    starterSpentMicros: before.starterSpentMicros + starter,
    // A shared wallet owes what it was used for after it ran out.
    boughtMicros: Math.max(isShared(payer) ? -Infinity : 0, before.boughtMicros - (overMonthly - starter)),
  })
  publish(contract, 'usageReported', { stepId, payer, userId: use.person, aiNeurons: use.aiNeurons })
  topUp(change, payer)
}

/** Buys credit by itself when little is left, up to the month's limit. */
export function topUp(change: Change, walletId: string) {
  const { store, now, newId } = change
  const wallet = walletOf(store, walletId)
  const { cardOf: by, cardExpired } = wallet
  const autoTopUp = autoTopUpOf(wallet, now)
  if (!by || !autoTopUp?.enabled || balanceOf(store, walletId, now) >= autoTopUp.thresholdMicros) return
  const { amountMicros: micros, monthlyLimitMicros, chargedThisMonthMicros = 0 } = autoTopUp
  if (micros === 0 || chargedThisMonthMicros + micros > monthlyLimitMicros) return
  if (cardExpired) {
    changeWallet(change, walletId, {
      autoTopUp: { ...autoTopUp, enabled: false, offReason: 'Off, because your card was declined.' },
      paymentFailed: { at: Date.parse(now), for: 'auto_top_up' },
    })
    return
  }
  addCredits(change, { eventId: newId(), walletId, by, micros, how: 'bought' })
  changeWallet(change, walletId, {
    autoTopUp: { ...autoTopUp, chargedThisMonthMicros: chargedThisMonthMicros + micros },
    toppedUpIn: monthOf(now),
  })
}

/** Nothing where none was given. */
function starterLeft(store: Store, { id, plan, starterSpentMicros }: Wallet): number | undefined {
  if (plan !== 'free' || !accounts(store).get(id)?.starterAt) return undefined
  return STARTER_MICROS - starterSpentMicros
}

export const hasCredit = (store: Store, userId: string, now: string): boolean =>
  balanceOf(store, userId, now) + (starterLeft(store, walletOf(store, userId)) ?? 0) > 0

export function planViewOf(store: Store, userId: string, now: string): PlanView {
  const wallet = walletOf(store, userId)
  const { plan, starterSpentMicros: spentMicros, paymentFailed } = wallet
  const remainingMicros = starterLeft(store, wallet)
  const { name, price } = PLANS[plan]
  return {
    standing: standingOf(store, userId, now),
    plan,
    name,
    price,
    offers: (['free', 'pro', 'max'] as const).map(id => ({ ...PLANS[id], id, includes: [...PLANS[id].includes] })),
    resetsAt: nextMonth(now),
    ...(remainingMicros !== undefined && {
      starter: { userId, grantMicros: STARTER_MICROS, spentMicros, heldMicros: 0, remainingMicros },
    }),
    ...(paymentFailed && { paymentFailed }),
    paused: false,
  }
}

export function walletViewOf(store: Store, walletId: string, now: string): WalletView {
  const byPerson = new Map<string, number>()
  for (const use of usesOf(store, walletId, now)) {
    byPerson.set(use.person, (byPerson.get(use.person) ?? 0) + costOf(use))
  }
  return {
    walletId,
    standing: {
      ...standingOf(store, walletId, now),
      wallet: true,
      byPerson: Array.from(byPerson, ([person, usedMicros]) => ({ person, usedMicros })),
    },
    balanceMicros: balanceOf(store, walletId, now),
    pendingMicros: pendingOf(store, walletId, now),
    adds: additionsTo(store, walletId).reverse(),
  }
}

function standingOf(store: Store, id: string, now: string): Standing {
  const wallet = walletOf(store, id)
  const { plan, boughtMicros, seats } = wallet
  const monthly = monthlyOf(wallet)
  const list = usesOf(store, id, now)
  const sum = (kind: 'aiNeurons' | 'sandboxSeconds') => list.reduce((total, use) => total + use[kind], 0)
  const used = { aiNeurons: sum('aiNeurons'), sandboxSeconds: sum('sandboxSeconds') }
  const usedMicros = usedOf(store, id, now)
  const remainingMicros = balanceOf(store, id, now)
  const isPaid = plan !== 'free'
  const hasCredits = isPaid || boughtMicros > 0 || isShared(id)
  const isWithin = remainingMicros > 0
  const priceCents = plan === 'business-yearly' ? 30_000 : 3000
  return {
    plan,
    paid: isPaid,
    billingPeriodStart: `${monthOf(now)}-01T00:00:00.000Z`,
    caps: { aiNeuronsPerMonth: monthly / NEURON_MICROS, sandboxSecondsPerMonth: monthly / SECOND_MICROS },
    used,
    subscribed: isPaid,
    ...(isPaid && { renewsAt: nextMonth(now) }),
    breakdown: list.map(({ model, source, aiNeurons, sandboxSeconds }) => ({
      model,
      source,
      aiNeurons,
      sandboxSeconds,
    })),
    credits: hasCredits
      ? {
          includedMicros: remainingMicros + usedMicros,
          usedMicros,
          remainingMicros,
          out: !isWithin,
          balanceMicros: boughtMicros,
        }
      : null,
    meters: [
      { meter: 'aiNeurons', quantity: used.aiNeurons, costMicros: used.aiNeurons * NEURON_MICROS },
      {
        meter: 'sandboxSeconds',
        quantity: used.sandboxSeconds,
        costMicros: Math.round(used.sandboxSeconds * SECOND_MICROS),
      },
    ],
    autoTopUp: autoTopUpOf(wallet, now) ?? null,
    seats: seats ? { count: seats, priceCents, nextBillCents: seats * priceCents, nextBillAt: nextMonth(now) } : null,
    withinCaps: isWithin,
    aiWithinCap: isWithin,
    sandboxWithinCap: isWithin,
  }
}

/** With each month, what may be charged in it begins anew. */
const autoTopUpOf = ({ autoTopUp, toppedUpIn }: Wallet, now: string) =>
  autoTopUp && toppedUpIn !== monthOf(now) ? { ...autoTopUp, chargedThisMonthMicros: 0 } : autoTopUp

const isShared = (walletId: string) => walletId.includes(':')

const monthOf = (time: string) => time.slice(0, 7)
const nextMonth = (time: string) =>
  `${monthOf(timeAfter(`${monthOf(time)}-28T00:00:00.000Z`, 4 * 24 * HOUR_MS))}-01T00:00:00.000Z`

const costOf = ({ aiNeurons, sandboxSeconds }: Pick<Use, 'aiNeurons' | 'sandboxSeconds'>) =>
  Math.round(aiNeurons * NEURON_MICROS + sandboxSeconds * SECOND_MICROS)

const monthlyOf = ({ plan, seats = 1 }: Wallet) => PLANS[plan].monthly * seats
const usesOf = (store: Store, id: string, now: string) =>
  [...uses(store, id).values()].filter(({ month }) => month === monthOf(now))
const usedOf = (store: Store, id: string, now: string) =>
  usesOf(store, id, now).reduce((total, use) => total + costOf(use), 0)

const additionsTo = (store: Store, id: string) =>
  [...additions(store).values()].filter(({ walletId }) => walletId === id)
const pendingOf = (store: Store, id: string, now: string) =>
  additionsTo(store, id)
    .filter(({ pendingUntil = 0 }) => pendingUntil > Date.parse(now))
    .reduce((total, { micros }) => total + micros, 0)

/** What can be used now. */
function balanceOf(store: Store, id: string, now: string): number {
  const wallet = walletOf(store, id)
  const monthlyLeft = Math.max(0, monthlyOf(wallet) - usedOf(store, id, now))
  return monthlyLeft + wallet.boughtMicros - pendingOf(store, id, now)
}
