import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { AmountField } from '#design/fields/amount-field.tsx'
import { Item, ItemIcon, ItemText } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { RadioGroup, RadioRoot } from '#kit/controls/radio-group/radio-parts.tsx'
import { formatMicros, toMicros } from '../billing/money.ts'
import { CREDIT_RANGE, CREDIT_STEP, toCreditDollars } from '../credits/credit-amount.ts'

export type AddWay = 'buy' | 'move'

const WAYS: readonly { readonly way: AddWay; readonly label: string }[] = [
  { way: 'buy', label: 'Buy with your card' },
  { way: 'move', label: 'Move from your bought credits' },
]

type AddWalletCreditsDialogProps = {
  readonly open: boolean
  /** Whose wallet it is, such as "this server". */
  readonly name: string
  readonly onOpenChange: (open: boolean) => void
  readonly onAdd: (amountMicros: number, way: AddWay) => void
}

/** Asks how to add credits to a shared wallet. It remembers the last answer for as long as its page shows. */
export function AddWalletCreditsDialog({ open, name, onOpenChange, onAdd }: AddWalletCreditsDialogProps) {
  const [way, setWay] = useState<AddWay>('buy')
  const [dollars, setDollars] = useState(CREDIT_STEP)
  const amountMicros = toMicros(toCreditDollars(dollars))
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    onOpenChange(false)
    onAdd(amountMicros, way)
  }
  return (
    <Dialog open={open} onOpenChange={next => onOpenChange(next)}>
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title={`Add credits to ${name}`}>
          Buy them with your card in your browser, or move credits you already bought.
        </DialogHeading>
        <RadioGroup
          aria-label="How to add"
          value={way}
          onValueChange={next => setWay(next === 'move' ? 'move' : 'buy')}
        >
          {WAYS.map(choice => (
            <Item key={choice.way} interactive selected={choice.way === way} render={<RadioRoot value={choice.way} />}>
              <ItemIcon name={choice.way === way ? 'checkCircle' : 'circle'} />
              <ItemText title={choice.label} />
            </Item>
          ))}
        </RadioGroup>
        <AmountField bare label="Amount" value={dollars} onValueChange={setDollars} {...CREDIT_RANGE} />
        <Callout variant="warning">
          <MwCalloutTitle>Adding credits is final</MwCalloutTitle>
          <MwCalloutDescription>
            They stay in {name}'s wallet for anyone it pays for. You can't take them back, and used credits aren't
            refunded.
          </MwCalloutDescription>
        </Callout>
        <MwDialogFooter>
          <Button type="submit" data-agent-confirm="Adds credits to this wallet, and that can't be undone">
            {way === 'buy' ? 'Continue to payment' : `Move ${formatMicros(amountMicros)}`}
          </Button>
        </MwDialogFooter>
      </MwStack>
    </Dialog>
  )
}
