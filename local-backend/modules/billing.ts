import { billing } from '#modules/billing/contract.ts'
import { server as serverContract } from '#modules/server/contract.ts'
import { counted } from '#src/lib/counted.ts'
import { type Card, definePage } from '../actors/outside-pages.ts'
import { accounts } from '../people/accounts.ts'
import { changingRights } from '../places/changing-rights.ts'
import { bots, servers } from '../places/places.ts'
import { grantKey, grants, idOf, paysFor } from '../places/rights.ts'
import { mayInScope } from '../places/scopes.ts'
import {
  addCredits,
  changeWallet,
  dollarsOf,
  hasCredit,
  PLANS,
  planViewOf,
  topUp,
  walletOf,
  walletViewOf,
  wasAdded,
  type PlanId,
} from '../places/wallets.ts'
import type { Change } from '../server/change.ts'
import { notAllowed, Refusal } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { notePayment } from './deeds.ts'
import { feedOnly } from './feed-only.ts'

const NOTHING_CHARGED = 'Nothing is charged here: this page stands in for the payment platform.'
const button = 'Pay'

const planPage = definePage('plan', ({ userId, plan }: { userId: string; plan: PlanId }) => ({
  title: `harborloom ${PLANS[plan].name}`,
  text: `${PLANS[plan].price}. ${NOTHING_CHARGED}`,
  button,
  pays: true,
  press(change, card) {
    changeWallet(change, userId, { plan })
    keepCard(change, userId, userId, card)
  },
}))

const endingPage = definePage('plan ending', ({ userId }: { userId: string }) => ({
  title: 'Your plan',
  text: `You can end it here. ${NOTHING_CHARGED}`,
  button: 'End the plan',
  press: change => void changeWallet(change, userId, { plan: 'free' }),
}))

type Purchase = { readonly userId: string; readonly payer: string; readonly micros: number } & {
  readonly eventId: string
  readonly saveCard?: boolean | undefined
  readonly holdHours?: number | undefined
}

const creditsPage = definePage('credits', ({ userId: by, payer, saveCard, ...adding }: Purchase) => ({
  title: 'Add credits',
  text: `$${adding.micros / 1_000_000} of credits. ${NOTHING_CHARGED}`,
  button,
  pays: true,
  press(change, card) {
    // What it was for may be gone since the page was opened: then they keep it.
    const walletId = seesWallet({ store: change.store, userId: by }, payer) ? payer : by
    const { cardOf, cardExpired } = walletOf(change.store, walletId)
    // A good card takes the place of the buyer's own that ran out.
    if (saveCard || (cardOf === by && cardExpired)) keepCard(change, walletId, by, card)
    addCredits(change, { ...adding, walletId, by, how: 'bought' })
    notePayment(change, by, walletId, `bought ${dollarsOf(adding.micros)} of credits`)
  },
}))

type Seats = { readonly buyer: string; readonly payer: string; readonly plan: PlanId; readonly quantity: number }

const seatsPage = definePage('seats', (seats: Seats) => ({
  title: 'Seats for a server',
  text: `${seats.quantity} × ${PLANS[seats.plan].price}. ${NOTHING_CHARGED}`,
  button,
  pays: true,
  press(change, card) {
    // The page may have been open for long.
    if (!managesWallet({ store: change.store, userId: seats.buyer }, seats.payer)) throw notAllowed()
    beginBusiness(change, seats)
    keepCard(change, seats.payer, seats.buyer, card)
    notePayment(change, seats.buyer, seats.payer, `bought ${counted(seats.quantity, 'seat')}`)
  },
}))

/**
 * Keeps a card to be charged again, as long as its owner sees to the wallet: others would decide what it pays. Paying
 * with it settles what another one couldn't pay.
 */
function keepCard(change: Change, walletId: string, cardOf: string, card: Card) {
  if (!managesWallet({ store: change.store, userId: cardOf }, walletId)) return
  changeWallet(change, walletId, { cardOf, cardExpired: card === 'expiring', paymentFailed: undefined })
}

export const billingModule = defineHandlers(billing, {
  creditsOut({ userId }, context) {
    checkSelf(context, userId)
    return { out: !hasCredit(context.store, userId, context.now) }
  },

  planStatus({ userId }, context) {
    checkSelf(context, userId)
    return planViewOf(context.store, userId, context.now)
  },

  checkout({ userId, plan, returnUrl }, context) {
    checkClaimed(context, userId)
    if (walletOf(context.store, userId).plan === plan) throw context.refuse('REFUSED')
    return { url: planPage.open(context, { userId, plan }, returnUrl) }
  },

  portal({ userId, returnUrl }, context) {
    checkSelf(context, userId)
    if (walletOf(context.store, userId).plan === 'free') throw context.refuse('NO_SUBSCRIPTION')
    return { url: endingPage.open(context, { userId }, returnUrl) }
  },

  buyCredits({ userId, payer = userId, amountMicros: micros, returnUrl, saveCard, holdHours }, context) {
    checkClaimed(context, userId)
    if (!seesWallet(context, payer)) throw notAllowed()
    const purchase = { userId, payer, micros, eventId: context.newId(), saveCard, holdHours }
    return { url: creditsPage.open(context, purchase, returnUrl) }
  },

  setAutoTopUp({ userId, payer = userId, ...terms }, context) {
    checkClaimed(context, userId)
    if (!managesWallet(context, payer)) throw notAllowed()
    const { cardOf, autoTopUp, paymentFailed } = walletOf(context.store, payer)
    // Nobody has somebody else's card charged, nor one that was declined.
    const hasCard = cardOf === userId && paymentFailed?.for !== 'auto_top_up'
    if (terms.enabled && !hasCard) throw context.refuse('NEEDS_SAVED_CARD')
    changeWallet(context, payer, { autoTopUp: { ...autoTopUp, ...terms, offReason: null } })
    topUp(context, payer)
    return { autoTopUp: walletOf(context.store, payer).autoTopUp ?? null }
  },

  moveCredits({ from, to, amountMicros: micros, transferId: eventId }, context) {
    checkSelf(context, from)
    if (!seesWallet(context, to)) throw notAllowed()
    const moved = { moved: true } as const
    if (wasAdded(context.store, eventId)) return moved
    const { boughtMicros } = walletOf(context.store, from)
    if (boughtMicros < micros || from === to) throw context.refuse('REFUSED')
    changeWallet(context, from, { boughtMicros: boughtMicros - micros })
    addCredits(context, { eventId, walletId: to, by: from, micros, how: 'moved' })
    return moved
  },

  walletStatus({ walletId }, context) {
    if (!seesWallet(context, walletId)) throw notAllowed()
    return walletViewOf(context.store, walletId, context.now)
  },

  seatCheckout({ buyer, payer, plan, quantity, returnUrl }, context) {
    checkClaimed(context, buyer)
    if (!managesWallet(context, payer)) throw notAllowed()
    // A business server is private.
    if (servers(context.store).get(idOf(payer))?.visibility === 'public') throw context.refuse('REFUSED')
    return { url: seatsPage.open(context, { buyer, payer, plan, quantity }, returnUrl) }
  },

  setSeats({ payer, quantity: seats }, context) {
    if (!managesWallet(context, payer)) throw notAllowed()
    const { seats: before, cardOf, cardExpired } = walletOf(context.store, payer)
    if (before === undefined || (seats > before && (!cardOf || cardExpired))) throw context.refuse('REFUSED')
    changeWallet(context, payer, { seats })
    const change = { seats, before, changed: seats !== before, paymentNeeded: seats > before }
    if (change.changed) context.emit('seatsUpdated', { ...change, payer })
    return change
  },

  reportUse: feedOnly,
  takeEvent: feedOnly,
  starterHold: feedOnly,
  trackTurn: feedOnly,
  recordProjectSpend: feedOnly,
  recordHouseUse: feedOnly,
  recordChargeCheck: feedOnly,
  listChargeChecks: feedOnly,
})

type Who = { readonly store: Store; readonly userId: string }

function checkSelf({ userId }: Caller<never>, wanted: string) {
  if (userId !== wanted) throw notAllowed()
}

/** Guests pay nothing: nobody could give them back what they bought. */
function checkClaimed(context: Caller<never>, wanted: string) {
  checkSelf(context, wanted)
  if (accounts(context.store).get(wanted)?.isGuest) {
    throw new Refusal(403, 'NEEDS_CLAIM', 'Give your account an address first')
  }
}

/** Whoever sees what a wallet belongs to, or a place of its bot, may see it and add to it. */
function seesWallet({ store, userId }: Who, walletId: string): boolean {
  if (walletId === userId || isOwnBot({ store, userId }, walletId)) return true
  const bot = walletId.startsWith('bot:') && bots(store).get(idOf(walletId))
  const places = bot ? [bot.placeId, ...bot.alsoIn] : [walletId]
  return walletId.includes(':') && places.some(place => mayInScope(store, userId, place, 'read'))
}

function managesWallet({ store, userId }: Who, walletId: string): boolean {
  if (walletId === userId || isOwnBot({ store, userId }, walletId)) return true
  if (!walletId.startsWith('server:')) return walletId.includes(':') && mayInScope(store, userId, walletId, 'write')
  return paysFor(store, idOf(walletId), userId)
}

const isOwnBot = ({ store, userId }: Who, walletId: string) =>
  walletId.startsWith('bot:') && bots(store).get(idOf(walletId))?.makerId === userId

/** The server turns into a business, and whoever paid has its first seat. */
export function beginBusiness(change: Change, { buyer, payer: scopeId, plan, quantity: seats }: Seats) {
  const { store, now, publish } = change
  const known = servers(store).get(idOf(scopeId))
  if (!known) return
  const business = { kind: 'business', kindEndsAt: undefined, visibility: 'private' } as const
  const changed = { ...known, ...business, updatedAt: now }
  servers(store).put(known.id, changed)
  publish(serverContract, 'changed', changed)
  const seat = { object: scopeId, relation: 'seat', subject: `user:${buyer}` }
  changingRights(change, known.id, () => {
    // An older page may be paid later, and takes away none that were bought since.
    changeWallet(change, scopeId, { plan, seats: Math.max(seats, walletOf(store, scopeId).seats ?? 0) })
    grants(store, scopeId).put(grantKey(seat), { ...seat, scopeId, grantedBy: buyer, grantedAt: now })
  })
}
