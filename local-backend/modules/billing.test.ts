import { expect, test } from 'vitest'
import { billing } from '#modules/billing/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { server } from '#modules/server/contract.ts'
import { accounts } from '../people/accounts.ts'
import { changeWallet, countUse, walletOf } from '../places/wallets.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, url } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId, placeId: walletId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)

const DOLLAR = 1_000_000
const returnUrl = `${url}/plan/return`
const code = (value: string) => expect.objectContaining({ code: value })
const pay = async (page: { url: string }) => {
  const answer = await fetch(page.url, { method: 'POST' })
  expect(await answer.text()).toContain('Thank you')
}
const buy = (amount: number, more = {}) =>
  ann.call(billing, 'buyCredits', { userId: ann.id, amountMicros: amount * DOLLAR, returnUrl, ...more })
const credits = async () => (await ann.call(billing, 'planStatus', { userId: ann.id })).standing?.credits

change(({ store, now }) => {
  const known = accounts(store).get(ann.id)
  if (known) accounts(store).put(ann.id, { ...known, starterAt: now })
})

test('credits arrive when their page is paid, and not before', async () => {
  change(context => countUse(context, { payer: ann.id, person: ann.id, aiNeurons: 50_000, sandboxSeconds: 0 }))
  expect(await ann.call(billing, 'planStatus', { userId: ann.id })).toMatchObject({
    plan: 'free',
    standing: { credits: null },
    starter: { remainingMicros: 1.45 * DOLLAR },
  })
  expect((await bo.call(billing, 'planStatus', { userId: bo.id })).starter).toBeUndefined()
  const page = await buy(40)
  expect(await credits()).toBeNull()
  await pay(page)
  expect(await credits()).toMatchObject({ remainingMicros: 40 * DOLLAR, out: false })
  await expect(bo.call(billing, 'planStatus', { userId: ann.id })).rejects.toEqual(code('FORBIDDEN'))
})

test('a bot’s wallet is seen by whoever sees the bot', async () => {
  const { id } = await ann.call(bot, 'create', { name: 'Scout', job: 'Answer', placeId: walletId })
  expect(await bo.call(billing, 'walletStatus', { walletId: `bot:${id}` })).toMatchObject({ balanceMicros: 0 })
  await expect(cy.call(billing, 'walletStatus', { walletId: `bot:${id}` })).rejects.toEqual(code('FORBIDDEN'))
})

test('a plan is begun and ended on the platform’s pages', async () => {
  const own = { userId: ann.id, returnUrl }
  await expect(ann.call(billing, 'portal', own)).rejects.toEqual(code('NO_SUBSCRIPTION'))
  const script = { ...own, plan: 'pro', returnUrl: 'javascript://x/%0aalert(1)' } as const
  await expect(ann.call(billing, 'checkout', script)).rejects.toEqual(code('INVALID_INPUT'))
  await pay(await ann.call(billing, 'checkout', { ...own, plan: 'pro' }))
  expect(await ann.call(billing, 'planStatus', own)).toMatchObject({ plan: 'pro', standing: { subscribed: true } })
  await expect(ann.call(billing, 'checkout', { ...own, plan: 'pro' })).rejects.toEqual(code('REFUSED'))
  await pay(await ann.call(billing, 'portal', own))
  expect(await ann.call(billing, 'planStatus', own)).toMatchObject({ plan: 'free' })
})

test('a server’s wallet takes moved credits once, pays for its members, and fills itself up', async () => {
  const move = { from: ann.id, to: walletId, amountMicros: 20 * DOLLAR, transferId: 'move' }
  for (const _ of [1, 2]) await ann.call(billing, 'moveCredits', move)
  expect(await credits()).toMatchObject({ balanceMicros: 20 * DOLLAR })
  await expect(cy.call(billing, 'walletStatus', { walletId })).rejects.toEqual(code('FORBIDDEN'))

  const terms = { thresholdMicros: 19 * DOLLAR, amountMicros: 20 * DOLLAR, monthlyLimitMicros: 20 * DOLLAR }
  const topUp = { userId: ann.id, payer: walletId, enabled: true, ...terms }
  await expect(ann.call(billing, 'setAutoTopUp', topUp)).rejects.toEqual(code('NEEDS_SAVED_CARD'))
  await expect(bo.call(billing, 'setAutoTopUp', { ...topUp, userId: bo.id })).rejects.toEqual(code('FORBIDDEN'))
  await pay(await buy(20, { payer: walletId, saveCard: true }))
  await ann.call(billing, 'setAutoTopUp', topUp)
  const use = { payer: walletId, person: bo.id, aiNeurons: 2 * DOLLAR, sandboxSeconds: 0 }
  change(context => countUse(context, use))
  expect(await bo.call(billing, 'walletStatus', { walletId })).toMatchObject({
    balanceMicros: 38 * DOLLAR,
    adds: [{ how: 'bought' }, { how: 'bought' }, { how: 'moved', by: ann.id }],
    standing: { byPerson: [{ person: bo.id, usedMicros: 22 * DOLLAR }] },
  })
  // The month's limit is reached; the next month has its own.
  const nextMonth = new Date(Date.now() + 32 * 24 * 3_600_000).toISOString()
  change(context => countUse({ ...context, now: nextMonth }, use))
  expect(await bo.call(billing, 'walletStatus', { walletId })).toMatchObject({ balanceMicros: 36 * DOLLAR })
})

test('a card that is declined pays nothing, and one that runs out ends what goes on by itself', async () => {
  const before = (await credits())?.balanceMicros ?? 0
  const page = await buy(20, { saveCard: true })
  const press = async (card: string) => (await fetch(`${page.url}?card=${card}`, { method: 'POST' })).text()
  expect(await press('declined')).toContain('Your card was declined')
  expect((await credits())?.balanceMicros).toBe(before)
  await press('expiring')
  expect((await credits())?.balanceMicros).toBe(before + 20 * DOLLAR)

  const terms = { thresholdMicros: 500 * DOLLAR, amountMicros: 20 * DOLLAR, monthlyLimitMicros: 20 * DOLLAR }
  const { autoTopUp } = await ann.call(billing, 'setAutoTopUp', { userId: ann.id, enabled: true, ...terms })
  expect(autoTopUp).toMatchObject({ enabled: false, offReason: expect.stringContaining('declined') })
  const plan = await ann.call(billing, 'planStatus', { userId: ann.id })
  expect(plan).toMatchObject({ paymentFailed: { for: 'auto_top_up' } })
  const again = ann.call(billing, 'setAutoTopUp', { userId: ann.id, enabled: true, ...terms })
  await expect(again).rejects.toEqual(code('NEEDS_SAVED_CARD'))
  await pay(await buy(20)) // with a card that works, which takes the other one's place
  expect(await ann.call(billing, 'setAutoTopUp', { userId: ann.id, enabled: true, ...terms })).toMatchObject({
    autoTopUp: { enabled: true },
  })
})

test('paid seats make a server a business, and its buyer has the first', async () => {
  const seats = (quantity: number) => ann.call(billing, 'setSeats', { payer: walletId, quantity })
  await expect(seats(2)).rejects.toEqual(code('REFUSED'))
  const order = { buyer: ann.id, payer: walletId, plan: 'business', quantity: 1, returnUrl } as const
  letIn(serverId, cy, ['billing_admin'])
  const old = await cy.call(billing, 'seatCheckout', { ...order, buyer: cy.id })
  await cy.call(member, 'leave', { serverId })
  expect((await fetch(old.url, { method: 'POST' })).status).toBe(403)
  const own = await cy.call(server, 'create', { name: 'Own', clientKey: 'own' })
  const den = await cy.call(channel, 'create', { serverId: own.id, name: 'den', kind: 'text' })
  const twofold = cy.call(billing, 'seatCheckout', { ...order, buyer: cy.id, payer: `${den.id}/x:${serverId}` })
  await expect(twofold).rejects.toEqual(code('FORBIDDEN'))
  expect(await bo.call(server, 'get', { id: serverId })).not.toMatchObject({ kind: 'business' })
  const second = await ann.call(billing, 'seatCheckout', order)
  await pay(await ann.call(billing, 'seatCheckout', order))
  expect(await bo.call(server, 'get', { id: serverId })).toMatchObject({ kind: 'business' })
  expect(await seats(2)).toMatchObject({ before: 1, seats: 2, paymentNeeded: true })
  await pay(second)
  expect(await seats(2)).toMatchObject({ before: 2 })
  const held = { scopeId: walletId, object: walletId, relation: 'seat', actorId: ann.id }
  expect(await ann.call(capability, 'check', held)).toMatchObject({ allowed: true })
})

test('a card leaves with who gave it, and the server’s log has all that changed what is paid', async () => {
  const terms = { thresholdMicros: 5 * DOLLAR, amountMicros: 20 * DOLLAR, monthlyLimitMicros: 100 * DOLLAR }
  const topUp = { payer: walletId, enabled: true, ...terms }
  // What a member gives once isn't charged by those who see to the wallet.
  const gift = { userId: bo.id, payer: walletId, amountMicros: 20 * DOLLAR, returnUrl, saveCard: true }
  await pay(await bo.call(billing, 'buyCredits', gift))
  await ann.call(billing, 'setAutoTopUp', { ...topUp, userId: ann.id })
  const seat = { scopeId: walletId, object: walletId, relation: 'seat', subject: `user:${bo.id}` }
  await ann.call(capability, 'grant', seat)
  const third = ann.call(capability, 'grant', { ...seat, subject: `user:${cy.id}` })
  await expect(third).rejects.toEqual(code('REFUSED'))
  await ann.call(server, 'offerOwnership', { id: serverId, to: bo.id })
  await bo.call(server, 'answerOwnership', { id: serverId, accept: true })

  const { standing } = await bo.call(billing, 'walletStatus', { walletId })
  expect(standing?.autoTopUp).toMatchObject({ enabled: false, offReason: expect.stringContaining('card') })
  await expect(bo.call(billing, 'setAutoTopUp', { ...topUp, userId: bo.id })).rejects.toEqual(code('NEEDS_SAVED_CARD'))
  const more = bo.call(billing, 'setSeats', { payer: walletId, quantity: 3 })
  await expect(more).rejects.toEqual(code('REFUSED'))

  const { items } = await bo.call(server, 'auditLog', { id: serverId })
  expect(items.map(({ byName, kind, targetName }) => `${byName} ${kind} ${targetName}`)).toEqual([
    'ann ownership bo',
    'ann ownership bo',
    'ann billing a seat for bo',
    'ann billing auto top-up on, up to $100 a month',
    'bo billing bought $20 of credits',
    'ann billing bought 1 seat',
    'ann billing 2 seats instead of 1',
    'ann billing bought 1 seat',
    'ann billing auto top-up on, up to $20 a month',
    'ann billing bought $20 of credits',
    'ann billing moved $20 of credits to the wallet',
  ])
})

test('what is deleted gives back what nobody used, the newest credits first, and only once', async () => {
  const { id, placeId } = await ann.call(server, 'create', { name: 'For a summer', clientKey: 'summer' })
  letIn(id, bo)
  const { id: projectId } = await ann.call(channel, 'create', { serverId: id, name: 'shed', kind: 'text' })
  const { id: botId } = await ann.call(bot, 'create', { name: 'Digger', job: 'Dig', placeId })
  const wallets = [placeId, `project:${projectId}`, `bot:${botId}`]
  for (const wallet of wallets) {
    await pay(await buy(20, { payer: wallet }))
    await pay(
      await bo.call(billing, 'buyCredits', { userId: bo.id, payer: wallet, amountMicros: 20 * DOLLAR, returnUrl }),
    )
    change(context => changeWallet(context, wallet, { plan: 'pro', boughtMicros: 25 * DOLLAR }))
  }
  const bought = () => change(({ store }) => [ann.id, bo.id].map(own => walletOf(store, own).boughtMicros / DOLLAR))
  const [anns = 0, bos = 0] = bought()
  const late = await buy(20, { payer: `project:${projectId}` })
  for (const archived of [true, false, true]) await ann.call(server, 'archive', { id, archived })
  expect(bought()).toEqual([anns + 15, bos + 60])
  // What is paid for stays, since a server can come back.
  const left = wallets.map(wallet => change(({ store }) => walletOf(store, wallet)))
  expect(left).toMatchObject(wallets.map(() => ({ plan: 'pro', boughtMicros: 0 })))
  await pay(late)
  expect(bought()).toEqual([anns + 35, bos + 60])
})
