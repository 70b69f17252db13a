import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { AmountField } from '#design/fields/amount-field.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { toMicros } from '../billing/money.ts'
import { CREDIT_HINT, CREDIT_RANGE, CREDIT_STEP, toCreditDollars } from './credit-amount.ts'

type BuyCreditsDialogProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onContinue: (amountMicros: number) => void
}

/** Asks how many credits to buy. It remembers the last answer for as long as its page shows. */
export function BuyCreditsDialog({ open, onOpenChange, onContinue }: BuyCreditsDialogProps) {
  const [dollars, setDollars] = useState(CREDIT_STEP)
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    onContinue(toMicros(toCreditDollars(dollars)))
  }
  return (
    <Dialog open={open} onOpenChange={next => onOpenChange(next)}>
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title="Add credits">
          Credits you buy last 12 months. You pay in your browser, with Stripe.
        </DialogHeading>
        <AmountField
          bare
          label="Amount"
          hint={CREDIT_HINT}
          value={dollars}
          onValueChange={setDollars}
          {...CREDIT_RANGE}
        />
        <MwDialogFooter>
          <Button type="submit" data-agent-confirm="Opens payment for the credits">
            Continue to payment
          </Button>
        </MwDialogFooter>
      </MwStack>
    </Dialog>
  )
}
