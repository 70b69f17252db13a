import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwDialogDescription, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { toMicros } from '../billing/money.ts'
import { AmountStepper } from './amount-stepper.tsx'
import { CREDIT_HINT, CREDIT_STEP, toCreditDollars } from './credit-amount.ts'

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
    <DialogRoot open={open} onOpenChange={next => onOpenChange(next)}>
      <MwDialogContent>
        <MwStack as="form" gap={4} onSubmit={submit}>
          <MwDialogHeader>
            <MwDialogTitle>Add credits</MwDialogTitle>
            <MwDialogDescription>
              Credits you buy last 12 months. You pay in your browser, with Stripe.
            </MwDialogDescription>
          </MwDialogHeader>
          <MwStack gap={2}>
            <AmountStepper value={dollars} onValueChange={setDollars} />
            <FormHint>{CREDIT_HINT}</FormHint>
          </MwStack>
          <MwDialogFooter>
            <Button type="submit" data-agent-confirm="Opens payment for the credits">
              Continue to payment
            </Button>
          </MwDialogFooter>
        </MwStack>
      </MwDialogContent>
    </DialogRoot>
  )
}
