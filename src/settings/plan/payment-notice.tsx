import { Button, SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import type { PaymentState } from './use-payment.ts'

type PaymentNoticeProps = {
  readonly payment: PaymentState
  readonly planName: string
  readonly onReopen: () => void
  readonly onCancel: () => void
  readonly onCheck: () => void
}

/** Tells how the payment stands that the person has begun. */
export function PaymentNotice({ payment, planName, onReopen, onCancel, onCheck }: PaymentNoticeProps) {
  switch (payment.kind) {
    case 'waiting':
      return (
        <Callout variant="information" icon="external">
          <MwCalloutTitle>Finish in your browser</MwCalloutTitle>
          <MwCalloutDescription>This page updates when the payment goes through.</MwCalloutDescription>
          <MwCalloutActions>
            <Button variant="link" size="small" onClick={onCancel}>
              Cancel
            </Button>
            <SmallButton onClick={onReopen}>Open it again</SmallButton>
          </MwCalloutActions>
        </Callout>
      )
    case 'checking':
      return (
        <Callout variant="information" icon="clock">
          <MwCalloutTitle>Checking your payment…</MwCalloutTitle>
        </Callout>
      )
    case 'unseen':
      return (
        <Callout variant="warning">
          <MwCalloutTitle>We haven't seen a payment yet</MwCalloutTitle>
          <MwCalloutDescription>If you paid, this page updates within a few minutes.</MwCalloutDescription>
          <MwCalloutActions>
            <SmallButton onClick={onCheck}>Check again</SmallButton>
          </MwCalloutActions>
        </Callout>
      )
    case 'changed':
      return (
        <Callout variant="success">
          <MwCalloutTitle>{thanks(payment.what, planName)}</MwCalloutTitle>
        </Callout>
      )
  }
}

function thanks(what: 'plan' | 'credits' | 'topUp', planName: string): string {
  if (what === 'credits') return 'Your credits are in. Thanks.'
  return what === 'topUp' ? 'Auto top-up is on.' : `You're on ${planName}. Thanks for upgrading.`
}
