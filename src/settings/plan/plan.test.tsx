import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { PlanView } from '#modules/billing/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { PlanUsage } from './plan-usage.tsx'
import * as planExamples from './plan.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const { samplePlan, sampleStanding, sampleStarter } = planExamples
const DOLLAR = 1_000_000
const open = vi.spyOn(window, 'open')
beforeEach(() => void open.mockReset().mockReturnValue(null))
afterEach(() => void vi.useRealTimers())

test('everybody can use them', () => checkExamples(planExamples))

const button = (name: string) => page.getByRole('button', { name, exact: true })
const comeBack = () => window.dispatchEvent(new Event('focus'))

function show(first: PlanView, answers: Parameters<typeof fakeBackend>[0] = {}, onClaim?: () => void) {
  const served = { plan: first }
  const backend = fakeBackend({
    'billing.planStatus': () => served.plan,
    'billing.buyCredits': () => ({ url: 'https://pay.example/1' }),
    ...answers,
  })
  renderWith(backend, <PlanUsage onClaim={onClaim} />, 'me')
  const sent = (name: string) => backend.inputs().filter((_, index) => backend.called()[index] === `billing.${name}`)
  return { served, sent }
}

test.each([
  [
    'a plan',
    sampleStanding(15 * DOLLAR),
    /^\$15.00 of credits left.*Resets December 1. Unused credits don't carry over./,
  ],
  [
    'no plan',
    sampleStanding(15 * DOLLAR, { subscribed: false }),
    /^\$15.00 of credits left(?!.*(Resets|doesn't refill))/,
  ],
])('credits of %s tell what becomes of them', async (_, { credits, ...standing }, words) => {
  show(samplePlan({ ...standing, credits: credits && { ...credits, balanceMicros: credits.remainingMicros } }))
  await expect.element(page.getByText(/of credits left/)).toBeVisible()
  expect(document.querySelector('[data-state=ok]')?.textContent).toMatch(words)
})

test('a payment is seen when the person comes back, also when that takes a while', async () => {
  const { served, sent } = show(samplePlan(sampleStanding(10 * DOLLAR)))
  await userEvent.click(button('Add credits'))
  await userEvent.click(button('Increase amount'))
  await userEvent.click(button('Continue to payment'))
  await expect.element(page.getByText('Finish in your browser')).toBeVisible()
  expect(sent('buyCredits')).toEqual([expect.objectContaining({ userId: 'me', amountMicros: 40 * DOLLAR })])
  expect(open.mock.calls[0]?.[0]).toBe('https://pay.example/1')
  await expect.element(button('Add credits')).toBeDisabled()

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  comeBack()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(document.body.textContent).toContain('Checking your payment…')
  await vi.advanceTimersByTimeAsync(51_000)
  expect(document.body.textContent).toContain("We haven't seen a payment yet")
  const reads = sent('planStatus').length
  await vi.advanceTimersByTimeAsync(30_000)
  expect(sent('planStatus')).toHaveLength(reads)
  vi.useRealTimers()

  served.plan = samplePlan(sampleStanding(50 * DOLLAR))
  comeBack()
  await expect.element(page.getByText('Your credits are in. Thanks.')).toBeVisible()
})

test('auto top-up without a saved card is turned on once one top-up is paid', async () => {
  let hasCard = false
  const { served, sent } = show(samplePlan(sampleStanding(10 * DOLLAR)), {
    'billing.setAutoTopUp': () => {
      if (!hasCard) throw new RpcError('NEEDS_SAVED_CARD', 'Auto top-up needs a saved card first', 409)
      return { autoTopUp: null }
    },
  })
  await userEvent.click(page.getByRole('switch', { name: 'Auto top-up' }))
  await expect.element(button('Turn on')).toBeDisabled()
  const limit = page.getByRole('textbox', { name: 'Monthly limit' })
  await userEvent.fill(page.getByRole('textbox', { name: 'Add' }), '30')
  await userEvent.fill(limit, '35')
  await expect.element(button('Turn on')).toBeDisabled()
  await userEvent.fill(limit, '40')
  await userEvent.click(button('Turn on'))
  await expect.element(page.getByText('Finish in your browser')).toBeVisible()
  expect(sent('buyCredits')).toEqual([expect.objectContaining({ amountMicros: 40 * DOLLAR, saveCard: true })])

  hasCard = true
  served.plan = samplePlan(sampleStanding(50 * DOLLAR))
  comeBack()
  await expect.element(page.getByText('Auto top-up is on.')).toBeVisible()
  const terms = {
    enabled: true,
    thresholdMicros: 5 * DOLLAR,
    amountMicros: 40 * DOLLAR,
    monthlyLimitMicros: 40 * DOLLAR,
  }
  expect(sent('setAutoTopUp')).toEqual([expect.objectContaining(terms), expect.objectContaining(terms)])
})

test('auto top-up isn’t called on when its card was declined at once', async () => {
  const { sent } = show(samplePlan(sampleStanding(2 * DOLLAR)), {
    'billing.setAutoTopUp': ({ thresholdMicros, amountMicros, monthlyLimitMicros }) => ({
      autoTopUp: { enabled: false, thresholdMicros, amountMicros, monthlyLimitMicros },
    }),
  })
  await userEvent.click(page.getByRole('switch', { name: 'Auto top-up' }))
  await userEvent.fill(page.getByRole('textbox', { name: 'Monthly limit' }), '40')
  const reads = sent('planStatus').length
  await userEvent.click(button('Turn on'))
  await expect.poll(() => sent('planStatus').length).toBeGreaterThan(reads)
  expect(document.body.textContent).not.toContain('Auto top-up is on.')
})

test('a guest who wants to pay is asked for an address first', async () => {
  const claim = vi.fn()
  const checkout = () => {
    throw new RpcError('NEEDS_CLAIM', 'Give your account an address first', 403)
  }
  const { sent } = show(sampleStarter(2 * DOLLAR), { 'billing.checkout': checkout }, claim)
  await userEvent.click(button('Upgrade'))
  await userEvent.click(button('Continue to payment'))
  await expect.poll(() => claim.mock.calls).toHaveLength(1)
  expect(sent('checkout')).toHaveLength(1)
})
