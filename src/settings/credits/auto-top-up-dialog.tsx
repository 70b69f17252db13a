import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { AmountField } from '#design/fields/amount-field.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { toDollars, toMicros } from '../billing/money.ts'
import type { TopUp } from './auto-top-up.ts'
import { CREDIT_HINT, CREDIT_RANGE, CREDIT_STEP, MAX_CREDITS, toCreditDollars } from './credit-amount.ts'

/** What is proposed to whoever has set nothing yet. */
const USUAL_THRESHOLD = 5

type AutoTopUpDialogProps = {
  readonly open: boolean
  readonly current?: TopUp
  readonly onOpenChange: (open: boolean) => void
  readonly onSave: (topUp: TopUp) => void
}

/** Asks for the terms of adding credits by itself, anew each time it opens. */
export const AutoTopUpDialog = ({ open, onOpenChange, ...terms }: AutoTopUpDialogProps) => (
  <Dialog open={open} onOpenChange={next => onOpenChange(next)}>
    <TermsForm {...terms} />
  </Dialog>
)

function TermsForm({ current, onSave }: Pick<AutoTopUpDialogProps, 'current' | 'onSave'>) {
  const [threshold, setThreshold] = useState(toDollars(current?.thresholdMicros || toMicros(USUAL_THRESHOLD)))
  const [amount, setAmount] = useState(toDollars(current?.amountMicros || toMicros(CREDIT_STEP)))
  const [limit, setLimit] = useState(toDollars(current?.monthlyLimitMicros ?? 0))
  const added = toCreditDollars(amount)
  const isValid = limit >= added
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (!isValid) return
    onSave({
      enabled: true,
      thresholdMicros: toMicros(threshold),
      amountMicros: toMicros(added),
      monthlyLimitMicros: toMicros(limit),
    })
  }
  return (
    <MwStack as="form" gap={4} onSubmit={submit}>
      <DialogHeading title="Turn on auto top-up">
        When your balance drops low, harborloom adds credits with your saved card, up to a limit you set for each month.
        The first time, you pay for one top-up in your browser, which saves the card.
      </DialogHeading>
      <AmountField
        label="When the balance drops below"
        value={threshold}
        min={1}
        step={1}
        max={MAX_CREDITS}
        onValueChange={setThreshold}
      />
      <AmountField label="Add" hint={CREDIT_HINT} value={amount} onValueChange={setAmount} {...CREDIT_RANGE} />
      <AmountField
        label="Monthly limit"
        hint={
          isValid
            ? 'Auto top-up stops for the month when it reaches this.'
            : 'Set a limit of at least the amount it adds.'
        }
        value={limit}
        min={0}
        step={1}
        max={MAX_CREDITS}
        onValueChange={setLimit}
      />
      <MwDialogFooter>
        <Button
          type="submit"
          disabled={!isValid}
          data-agent-confirm="Lets harborloom charge your saved card up to the monthly limit"
        >
          Turn on
        </Button>
      </MwDialogFooter>
    </MwStack>
  )
}
