import { Button, SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { formatLongDate } from '#src/lib/time/format-time.ts'
import { formatMicros } from '../billing/money.ts'
import { balanceState, type PlanBalance } from './plan-balance.ts'
import type { PlanUsageModel } from './plan-usage-model.ts'

type PlanAlertProps = {
  readonly model: Pick<PlanUsageModel, 'balance' | 'paused' | 'paymentFailed'>
  readonly onUpgrade?: () => void
  readonly onBuy?: () => void
  readonly onManage?: () => void
}

/** Says what keeps bots from working, or soon will. */
export function PlanAlert({ model, onUpgrade, onBuy, onManage }: PlanAlertProps) {
  const { balance, paused, paymentFailed } = model
  if (paymentFailed === 'subscription')
    return (
      <Callout variant="destructive" data-tone="payment">
        <MwCalloutTitle>Your last payment didn't go through</MwCalloutTitle>
        <MwCalloutDescription>Update your card in Manage plan so your plan keeps going.</MwCalloutDescription>
        {onManage && (
          <MwCalloutActions>
            <SmallButton
              aria-label="Manage plan to update your card"
              data-agent-confirm="Opens your billing account"
              onClick={onManage}
            >
              Manage plan
            </SmallButton>
          </MwCalloutActions>
        )}
      </Callout>
    )
  if (paymentFailed === 'auto_top_up')
    return (
      <Callout variant="destructive" data-tone="payment">
        <MwCalloutTitle>Auto top-up couldn't charge your card</MwCalloutTitle>
        <MwCalloutDescription>
          Auto top-up is off for now. You can add credits, or turn it back on below.
        </MwCalloutDescription>
        {onBuy && <MwCalloutActions>{addCredits(onBuy)}</MwCalloutActions>}
      </Callout>
    )

  const state = balance && balance.includedMicros > 0 ? balanceState(balance) : 'ok'
  if (!balance || state === 'ok') return null
  const isOut = state === 'out'
  return (
    <Callout variant={isOut ? 'destructive' : 'warning'} data-tone={state}>
      <MwCalloutTitle>{titleOf(balance, isOut)}</MwCalloutTitle>
      <MwCalloutDescription>{bodyOf(balance, isOut, paused)}</MwCalloutDescription>
      {(onUpgrade ?? onBuy) && (
        <MwCalloutActions>
          {onUpgrade && (
            <Button size="small" variant={onBuy ? 'link' : 'outline'} onClick={onUpgrade}>
              See plans
            </Button>
          )}
          {onBuy && addCredits(onBuy)}
        </MwCalloutActions>
      )}
    </Callout>
  )
}

const addCredits = (onBuy: () => void) => (
  <SmallButton aria-label="Add credits to keep bots working" onClick={onBuy}>
    Add credits
  </SmallButton>
)

const TITLES = {
  monthly: { out: "This month's credits are used up", left: 'credits left this month' },
  bought: { out: 'Your credits are used up', left: 'credits left' },
  starter: { out: 'Your starter credit is used up', left: 'starter credit left' },
}

const titleOf = ({ kind, leftMicros }: PlanBalance, isOut: boolean): string =>
  isOut ? TITLES[kind].out : `${formatMicros(leftMicros)} of ${TITLES[kind].left}`

const OTHERS_WORK = 'Chat, DMs and voice work as before.'

function bodyOf({ kind, resetsAt }: PlanBalance, isOut: boolean, paused: boolean): string {
  if (!paused)
    return isOut ? 'Bots keep working during the beta.' : 'When they run out, bots keep working during the beta.'
  if (kind !== 'monthly')
    return `${isOut ? 'Bots' : 'After that, bots'} can't answer until you pick a plan. ${OTHERS_WORK}`
  const until = resetsAt === undefined ? '' : ` until ${formatLongDate(resetsAt)}`
  return `${isOut ? 'Bots are paused' : 'After that, bots pause'}${until}. ${OTHERS_WORK}`
}
