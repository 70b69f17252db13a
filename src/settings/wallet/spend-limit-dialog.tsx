import { type SubmitEvent, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { AmountField } from '#design/fields/amount-field.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { formatMicros, toMicros } from '../billing/money.ts'

const USUAL_LIMIT = 20
const MAX_LIMIT = 10_000

type SpendLimitDialogProps = {
  readonly name: string
  readonly hint: string
  readonly onClose: () => void
  /** Without an amount there is no limit. */
  readonly onSave: (limitMicros?: number) => void
}

/** Asks how much somebody may draw from a wallet each month. */
export function SpendLimitDialog({ name, hint, onClose, onSave }: SpendLimitDialogProps) {
  const [dollars, setDollars] = useState(USUAL_LIMIT)
  const limitMicros = toMicros(dollars)
  const save = (limit?: number) => {
    onClose()
    onSave(limit)
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    save(limitMicros)
  }
  return (
    <OpenDialog onClose={onClose}>
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title={`${name}'s monthly limit`}>{hint}</DialogHeading>
        <AmountField
          label="Limit each month"
          // With a placeholder an emptied field is asked about; without one it would be a limit of $0.
          placeholder={`$${USUAL_LIMIT}`}
          value={dollars}
          min={0}
          max={MAX_LIMIT}
          step={1}
          onValueChange={setDollars}
        />
        <MwDialogFooter>
          <OutlineButton data-agent-confirm={`Takes ${name}'s limit away`} onClick={() => save()}>
            No limit
          </OutlineButton>
          <Button type="submit" data-agent-confirm={`Sets ${name}'s limit to ${formatMicros(limitMicros)} a month`}>
            Save
          </Button>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
