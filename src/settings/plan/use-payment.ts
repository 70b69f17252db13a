import { useState } from 'react'
import type { PlanView } from '#modules/billing/data.ts'
import { useUntil } from '#src/backend/backend.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { openPaymentPage } from '../billing/payment-page.ts'
import { usePaymentWatch } from '../billing/use-payment-watch.ts'

/** How a payment stands that was begun on this page. */
export type PaymentState =
  /** Its page is open in the browser. */
  | { readonly kind: 'waiting' | 'checking' | 'unseen' }
  | { readonly kind: 'changed'; readonly what: 'plan' | 'credits' | 'topUp' }

type Payment = {
  readonly what: 'plan' | 'credits'
  /** Whether the plan shows that it has arrived. */
  readonly done: (plan: PlanView) => boolean
  readonly onArrived?: () => void
}
type PendingPayment = Payment & {
  readonly url: string
  /** When the person came back to the application. */
  readonly back?: number
}

const CHECK_EVERY_MS = 2000
const CHECK_FOR_MS = 60_000

/** Follows the one payment that is under way until the plan shows it. */
export function usePayment(plan: PlanView | undefined, readAgain: () => void) {
  const [pending, setPending] = useState<PendingPayment>()
  const [changed, setChanged] = useState<'plan' | 'credits' | 'topUp'>()
  const isChecking = useUntil(pending?.back && pending.back + CHECK_FOR_MS)

  const comeBack = () => {
    setPending(known => known && { ...known, back: Date.now() })
    readAgain()
  }
  usePaymentWatch(
    () => (pending && pending.back === undefined ? comeBack() : readAgain()),
    isChecking ? CHECK_EVERY_MS : undefined,
    readAgain,
  )
  useDepsEffect([plan, pending], () => {
    if (!plan || !pending?.done(plan)) return
    setPending(undefined)
    setChanged(pending.what)
    pending.onArrived?.()
  })

  return {
    state: stateOf(pending, isChecking, changed),
    setChanged,
    /** Opens the page that a command answered, and waits for what is paid there. */
    startPayment: (url: string, payment: Payment) => {
      if (openPaymentPage(url)) setPending({ ...payment, url })
      else readAgain()
    },
    reopen: () => pending && openPaymentPage(pending.url),
    cancel: () => setPending(undefined),
    check: comeBack,
  }
}

function stateOf(
  pending: PendingPayment | undefined,
  isChecking: boolean,
  changed: 'plan' | 'credits' | 'topUp' | undefined,
): PaymentState | undefined {
  if (!pending) return changed && { kind: 'changed', what: changed }
  if (pending.back === undefined) return { kind: 'waiting' }
  return { kind: isChecking ? 'checking' : 'unseen' }
}
