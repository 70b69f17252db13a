import { useMemo, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { PlanView } from '#modules/billing/data.ts'
import { billingRecords } from '#modules/billing/records.ts'
import { currentProfileId, failureMessage } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { billingReturnUrl, openPaymentPage, PAGE_FAILED } from '../billing/payment-page.ts'
import { AutoTopUpDialog } from '../credits/auto-top-up-dialog.tsx'
import { type TopUp, topUpTerms } from '../credits/auto-top-up.ts'
import { BuyCreditsDialog } from '../credits/buy-credits-dialog.tsx'
import { PlanChoiceDialog } from './plan-choice-dialog.tsx'
import { planUsageModel } from './plan-usage-model.ts'
import { PlanUsageView } from './plan-usage-view.tsx'
import { usePayment } from './use-payment.ts'

const UNREACHABLE =
  "harborloom can't reach billing right now. Bots on a paid plan keep working. On the starter credit, they wait until billing is back."

/** A payment that waited for a connection would surprise whoever asked for it. */
const NOW = { direct: true }

/** `onClaim` asks a guest for an address: guests can't pay. */
export function PlanUsage({ onClaim }: { readonly onClaim?: () => void }) {
  const userId = currentProfileId() ?? ''
  const { commands } = useRecords(billingRecords)
  const keyed = useKeyed()
  const { data: plan, status, refresh } = useNativeView(billingRecords, 'planStatus', { userId })
  const model = useMemo(() => plan && planUsageModel(plan), [plan])
  const readAgain = () => void refresh()
  const { startPayment, ...payment } = usePayment(plan, readAgain)
  const [dialog, setDialog] = useState<'plans' | 'buy' | 'topUp'>()
  const dialogProps = (name: typeof dialog) => ({
    open: dialog === name,
    onOpenChange: (open: boolean) => setDialog(open ? name : undefined),
  })

  const fail = (error: unknown) => {
    if (errorCodeOf(error) === 'NEEDS_CLAIM' && onClaim) onClaim()
    else defaultToaster.error(failureMessage(error, PAGE_FAILED))
  }

  async function upgrade(offerId: string) {
    const offer = plan?.offers.find(({ id }) => id === offerId)
    if (!plan || !offer || offer.id === 'free') return
    setDialog(undefined)
    payment.setChanged(undefined)
    const input = { userId, plan: offer.id, returnUrl: billingReturnUrl() }
    const answer = await commands.checkout(input, NOW).result
    if (!answer.ok) return fail(answer.error)
    startPayment(answer.value.url, { what: 'plan', done: now => now.plan !== plan.plan })
  }

  async function manage() {
    const answer = await commands.portal({ userId, returnUrl: billingReturnUrl() }, NOW).result
    if (answer.ok) openPaymentPage(answer.value.url)
    else defaultToaster.error(failureMessage(answer.error, PAGE_FAILED))
  }

  async function buy(amountMicros: number, card?: { readonly onArrived: () => void }) {
    if (!plan) return
    setDialog(undefined)
    payment.setChanged(undefined)
    const before = remainingOf(plan)
    const purchase = { userId, amountMicros, returnUrl: billingReturnUrl(), ...(card && { saveCard: true }) }
    const order = (requestId: string) => commands.buyCredits(purchase, { ...NOW, requestId }).settled
    try {
      const { url } = await keyed('buy', order, { sent: purchase })
      startPayment(url, { what: 'credits', done: now => remainingOf(now) > before, ...card })
    } catch (error) {
      fail(error)
    }
  }

  async function saveTopUp(topUp: TopUp, isCardSaved = false) {
    if (!plan) return
    setDialog(undefined)
    if (!isCardSaved) payment.setChanged(undefined)
    const answer = await commands.setAutoTopUp({ userId, ...topUpTerms(topUp) }, NOW).result
    if (answer.ok) {
      // It is off again when the card was declined at once.
      if (topUp.enabled && answer.value.autoTopUp?.enabled !== false) payment.setChanged('topUp')
      return readAgain()
    }
    if (answer.error.code !== 'NEEDS_SAVED_CARD' || isCardSaved) return fail(answer.error)
    // Paying for one top-up saves the card.
    await buy(topUp.amountMicros, { onArrived: () => void saveTopUp(topUp, true) })
  }

  return (
    <div data-setting="plan">
      <PlanUsageView
        model={model}
        error={status === 'error' && !plan ? UNREACHABLE : undefined}
        payment={payment.state}
        onUpgrade={() => setDialog('plans')}
        onManage={() => void manage()}
        onReopen={payment.reopen}
        onCancel={payment.cancel}
        onCheck={payment.check}
        onRetry={readAgain}
        onBuy={() => setDialog('buy')}
        onTopUp={topUp => (topUp ? void saveTopUp(topUp) : setDialog('topUp'))}
      />
      {plan && (
        <PlanChoiceDialog
          {...dialogProps('plans')}
          current={plan.name}
          offers={plan.offers}
          onContinue={id => void upgrade(id)}
        />
      )}
      <BuyCreditsDialog {...dialogProps('buy')} onContinue={amountMicros => void buy(amountMicros)} />
      <AutoTopUpDialog {...dialogProps('topUp')} current={model?.topUp} onSave={topUp => void saveTopUp(topUp)} />
    </div>
  )
}

const remainingOf = ({ standing }: PlanView) => standing?.credits?.remainingMicros ?? 0
