import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import {
  Item,
  ItemIcon,
  ItemText,
  MwItemActions,
  MwItemContent,
  MwItemDescription,
  MwItemTitle,
} from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { RadioGroup, RadioRoot } from '#kit/controls/radio-group/radio-parts.tsx'
import type { PlanView } from '#modules/billing/data.ts'

type PlanChoiceDialogProps = {
  readonly open: boolean
  /** The name of the plan that the person has. */
  readonly current?: string
  readonly offers: PlanView['offers']
  readonly onOpenChange: (open: boolean) => void
  readonly onContinue: (offerId: string) => void
}

export function PlanChoiceDialog({ open, current, offers, onOpenChange, onContinue }: PlanChoiceDialogProps) {
  const [chosen, setChosen] = useState<string | undefined>((offers.find(({ id }) => id !== 'free') ?? offers[0])?.id)
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (chosen !== undefined) onContinue(chosen)
  }
  return (
    <Dialog open={open} onOpenChange={next => onOpenChange(next)}>
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title="Choose a plan">You pay in your browser, with Stripe.</DialogHeading>
        {current && (
          <Item variant="muted">
            <ItemText title={current} />
            <MwItemActions>
              <Badge variant="secondary">Your plan</Badge>
            </MwItemActions>
          </Item>
        )}
        <RadioGroup
          aria-label="Available plans"
          value={chosen ?? ''}
          onValueChange={next => setChosen(next ?? undefined)}
        >
          {offers.map(({ id, name, price, includes }) => (
            <Item
              key={id}
              interactive
              selected={id === chosen}
              aria-label={price ? `${name}, ${price}` : name}
              render={<RadioRoot value={id} />}
            >
              <ItemIcon name={id === chosen ? 'checkCircle' : 'circle'} />
              <MwItemContent>
                <MwItemTitle>{name}</MwItemTitle>
                {includes.map(line => (
                  <MwItemDescription key={line} wrap>
                    {line}
                  </MwItemDescription>
                ))}
              </MwItemContent>
              <MwItemActions>{price}</MwItemActions>
            </Item>
          ))}
        </RadioGroup>
        <MwDialogFooter>
          <Button type="submit" disabled={!chosen} data-agent-confirm="Opens payment for the plan you picked">
            Continue to payment
          </Button>
        </MwDialogFooter>
      </MwStack>
    </Dialog>
  )
}
