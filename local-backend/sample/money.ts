import { billing } from '#modules/billing/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { beginBusiness } from '../modules/billing.ts'
import { addCredits, changeWallet, countUse } from '../places/wallets.ts'
import type { Sample } from './parts.ts'
import type { Name } from './people.ts'

const DOLLAR = 1_000_000

/** Who used how many thousand AI units, by model. */
const USES: readonly (readonly [by: Name, thousands: number, model: string])[] = [
  ['jonas', 420, 'anthropic/claude-sonnet-4.5'],
  ['tom', 260, 'anthropic/claude-sonnet-4.5'],
  ['mara', 90, 'openai/gpt-5-mini'],
  ['priya', 35, 'openai/gpt-5-mini'],
]

/** Mara pays for a plan and for seats, and has put credits into the wallets of the team. */
export function fillWallets(sample: Sample) {
  const { call, change, serverId, projectId, idOf, hoursAgo } = sample
  const mara = idOf('mara')
  fillSeats(sample)
  const wallets = [`server:${serverId}`, `project:${projectId}`]
  change(context => {
    changeWallet(context, mara, { plan: 'pro', cardOf: mara })
    addCredits(context, { eventId: context.newId(), walletId: mara, by: mara, micros: 100 * DOLLAR, how: 'bought' })
  }, hoursAgo(200))
  for (const [index, to] of wallets.entries()) {
    const transferId = `sample-${to}`
    const move = { from: mara, to, amountMicros: 40 * DOLLAR, transferId }
    call(mara, billing, 'moveCredits', move, hoursAgo(190 - index))
    change(
      context => {
        const adding = { walletId: to, by: idOf('jonas'), micros: 20 * DOLLAR, how: 'bought' } as const
        addCredits(context, { ...adding, eventId: context.newId() })
      },
      hoursAgo(60 - index),
    )
    for (const [by, thousands, model] of USES) {
      const use = { payer: to, person: idOf(by), model, aiNeurons: thousands * 1000, sandboxSeconds: thousands * 12 }
      change(context => countUse(context, use))
    }
  }
  for (const [by, thousands, model] of USES) {
    const use = { payer: idOf(by), person: idOf(by), model, aiNeurons: thousands * 100, sandboxSeconds: 0 }
    change(context => countUse(context, use))
  }
}

/** Everybody has a seat, so that all can use bots and build. */
function fillSeats({ call, change, serverId, idOf, hoursAgo }: Sample) {
  const [mara, payer] = [idOf('mara'), `server:${serverId}`]
  change(context => {
    beginBusiness(context, { buyer: mara, payer, plan: 'business', quantity: 5 })
    changeWallet(context, payer, { cardOf: mara })
  }, hoursAgo(400))
  for (const name of ['jonas', 'tom', 'lucia', 'priya'] as const) {
    const seat = { scopeId: payer, object: payer, relation: 'seat', subject: `user:${idOf(name)}` }
    call(mara, capability, 'grant', seat, hoursAgo(390))
  }
}
