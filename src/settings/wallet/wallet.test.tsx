import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { WalletPanel } from './wallet-panel.tsx'
import * as walletExamples from './wallet.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const DOLLAR = 1_000_000

test('everybody can use it', () => checkExamples(walletExamples))

const button = (name: string) => page.getByRole('button', { name, exact: true })

function show(walletId: string, answers: Parameters<typeof fakeBackend>[0] = {}) {
  const served = { wallet: walletExamples.sampleWallet(walletId, 30 * DOLLAR) }
  const backend = fakeBackend({
    'billing.walletStatus': () => served.wallet,
    'account.lookupMany': () => [],
    'model.status': () => null,
    ...answers,
  })
  renderWith(backend, <WalletPanel walletId={walletId} />, 'me')
  return { served, backend }
}

test('credits move once however often it is pressed before an answer comes', async () => {
  const faults: (Error | undefined)[] = [
    new TypeError('Failed to fetch'),
    undefined,
    new RpcError('REFUSED', 'Too little', 400),
    undefined,
    new TypeError('Failed to fetch'),
    undefined,
  ]
  const moves: Record<string, unknown>[] = []
  const { served } = show('server:s1', {
    'billing.moveCredits': input => {
      moves.push(input)
      const fault = faults[moves.length - 1]
      if (fault) throw fault
      return { moved: true }
    },
  })
  await userEvent.click(button('Add credits'))
  await userEvent.click(page.getByRole('radio', { name: 'Move from your bought credits' }))
  await userEvent.fill(page.getByRole('textbox', { name: 'Amount' }), '30')
  for (let press = 1; press <= 6; press++) {
    if (press === 6) {
      // The move without an answer had gone through, and shows.
      const adds = served.wallet.adds.slice(0, 1).map(add => ({ ...add, eventId: String(moves[4]?.transferId) }))
      served.wallet = { ...served.wallet, adds }
      window.dispatchEvent(new Event('focus'))
      await expect.element(page.getByText('Bought ·')).not.toBeInTheDocument()
    }
    if (press > 1) await userEvent.click(button('Add credits'))
    await userEvent.click(button('Move $40.00'))
    await expect.poll(() => moves.length).toBe(press)
    await expect.element(button('Add credits')).toBeEnabled()
  }
  const ids = moves.map(({ transferId }) => transferId)
  expect(ids.map(id => ids.indexOf(id))).toEqual([0, 0, 2, 2, 4, 5])
  expect(moves.map(({ requestId }) => requestId)).toEqual(ids)
  expect(moves[0]).toMatchObject({ from: 'me', to: 'server:s1', amountMicros: 40 * DOLLAR })
})

test('only a server’s wallet has limits, and “No limit” takes one back', async () => {
  const answered = Promise.withResolvers<void>()
  const grant = vi.fn(async (input: unknown) => {
    await answered.promise
    return { ...Object(input), grantedBy: 'me', grantedAt: '2026-11-27T12:00:00.000Z' }
  })
  const revoke = vi.fn(() => ({
    scopeId: 's',
    object: 'o',
    relation: 'r',
    removed: 1,
    revokedBy: 'me',
    revokedAt: '2026-11-27T12:00:00.000Z',
  }))
  const lookUp = () => [sampleAccount('Jonas')]
  show('server:s1', { 'capability.grant': grant, 'capability.revoke': revoke, 'account.lookupMany': lookUp })
  const right = {
    scopeId: 'server:s1',
    object: 'server:s1',
    relation: 'can_spend_server_credits',
    subject: 'user:Jonas',
  }
  await userEvent.click(button("Set Jonas's limit"))
  await userEvent.click(button('Save'))
  await expect
    .poll(() => grant.mock.calls)
    .toEqual([[expect.objectContaining({ ...right, context: { monthlyLimitMicros: 20 * DOLLAR } })]])
  await userEvent.click(button("Set Jonas's limit"))
  await userEvent.clear(page.getByRole('textbox', { name: 'Limit each month' }))
  await userEvent.keyboard('{Enter}') // an emptied field is no limit of $0
  await userEvent.click(button('No limit'))
  answered.resolve()
  await expect.poll(() => revoke.mock.calls).toEqual([[expect.objectContaining(right)]])
  expect(grant).toHaveBeenCalledOnce()
})

test('a purchase that leaves nothing to pay opens no page, and isn’t told as a failure', async () => {
  const { backend } = show('server:s1', { 'billing.buyCredits': () => ({ url: '' }) })
  const reads = () => backend.called().filter(name => name === 'billing.walletStatus').length
  await userEvent.click(button('Add credits'))
  const before = reads()
  await userEvent.click(button('Continue to payment'))
  await expect.poll(reads).toBeGreaterThan(before)
  expect(defaultToaster.toasts().map(({ title }) => title)).not.toContain("Couldn't open the payment page.")
})
