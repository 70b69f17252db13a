import { Button, SmallButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { MutedText } from '#design/type/text.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { formatLongDate } from '#src/lib/time/format-time.ts'
import type { TopUp } from '../credits/auto-top-up.ts'
import { MoreCredits } from '../credits/more-credits.tsx'
import { CreditsMeter } from './credits-meter.tsx'
import { PaymentNotice } from './payment-notice.tsx'
import { PlanAlert } from './plan-alert.tsx'
import type { PlanUsageModel } from './plan-usage-model.ts'
import type { PaymentState } from './use-payment.ts'
import { WhereItWent } from './where-it-went.tsx'

type PlanUsageViewProps = {
  /** None while it is read. */
  readonly model?: PlanUsageModel
  readonly error?: string
  readonly payment?: PaymentState
  readonly onUpgrade: () => void
  readonly onManage: () => void
  readonly onReopen: () => void
  readonly onCancel: () => void
  readonly onCheck: () => void
  readonly onRetry: () => void
  readonly onBuy: () => void
  readonly onTopUp: (topUp?: TopUp) => void
}

/** A person's plan: what is left, where it went, and ways to have more. */
export function PlanUsageView({ model, error, payment, ...on }: PlanUsageViewProps) {
  if (error)
    return (
      <Callout variant="destructive">
        <MwCalloutTitle>Can't show your plan</MwCalloutTitle>
        <MwCalloutDescription>{error}</MwCalloutDescription>
        <MwCalloutActions>
          <SmallButton onClick={on.onRetry}>Try again</SmallButton>
        </MwCalloutActions>
      </Callout>
    )
  if (!model)
    return (
      <MwStack gap={4} role="status" aria-busy="true" aria-label="Loading your plan">
        <Skeleton variant="block" />
        <Skeleton variant="block" size="small" />
        <Skeleton variant="card" />
      </MwStack>
    )

  const { name, detail, renewsAt, paid, offers, balance, unverified } = model
  const isPaying = payment?.kind === 'waiting' || payment?.kind === 'checking'
  const whileFree = (action: () => void) => (isPaying ? undefined : action)
  return (
    <MwStack gap={6}>
      {payment && <PaymentNotice payment={payment} planName={name} {...on} />}
      <SettingsGroup>
        <SettingRow>
          <MwSettingRowLabel>{name}</MwSettingRowLabel>
          <MwSettingRowDescription>
            {detail}
            {renewsAt !== undefined && ` Renews ${formatLongDate(renewsAt)}.`}
          </MwSettingRowDescription>
          {(paid || offers.length > 0) && (
            <MwSettingRowControl short kind="action">
              {paid ? (
                <SmallButton disabled={isPaying} data-agent-confirm="Opens your billing account" onClick={on.onManage}>
                  Manage plan
                </SmallButton>
              ) : (
                <Button
                  size="small"
                  disabled={isPaying}
                  data-agent-confirm="Changes what you pay each month"
                  onClick={on.onUpgrade}
                >
                  Upgrade
                </Button>
              )}
            </MwSettingRowControl>
          )}
        </SettingRow>
      </SettingsGroup>
      <PlanAlert
        model={model}
        onUpgrade={offers.length > 0 ? whileFree(on.onUpgrade) : undefined}
        onBuy={whileFree(on.onBuy)}
        onManage={paid ? whileFree(on.onManage) : undefined}
      />
      {balance ? (
        <CreditsMeter balance={balance} />
      ) : (
        <MutedText>
          {unverified
            ? 'Verify your email to get $2 of free starter credit for bots.'
            : "Your plan's credit balance isn't showing right now. Your bots keep working."}
        </MutedText>
      )}
      <WhereItWent splits={model.splits} usedMicros={balance?.usedMicros ?? 0} />
      <MoreCredits topUp={model.topUp} busy={isPaying} onBuy={on.onBuy} onTopUp={on.onTopUp} />
      <MwStack gap={1}>
        <FormHint>Numbers can be a few minutes behind.</FormHint>
        {paid && (
          <FormHint>
            Invoices and receipts are in Stripe.{' '}
            <LinkButton disabled={isPaying} data-agent-confirm="Opens your billing account" onClick={on.onManage}>
              See invoices
            </LinkButton>
          </FormHint>
        )}
      </MwStack>
    </MwStack>
  )
}
