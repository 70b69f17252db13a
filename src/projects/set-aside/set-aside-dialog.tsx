import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { setAsideChoices, type SetAsideChoice, setAsideUntil } from './set-aside-until.ts'

type SetAsideDialogProps = {
  /** The thread's. */
  readonly title: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** Gets epoch milliseconds, and closes the dialog. */
  readonly onSet: (until: number) => void
}

/** Asks when a thread that is set aside comes back. */
export function SetAsideDialog({ title, open, onOpenChange, onSet }: SetAsideDialogProps) {
  const [choice, setChoice] = useState<SetAsideChoice>('open')
  const [day, setDay] = useState('')
  const set = () => {
    const until = setAsideUntil(choice, day, new Date())
    if (until !== undefined) onSet(until)
  }
  return (
    <Dialog open={open} onOpenChange={next => onOpenChange(next)}>
      <DialogHeading title={`Set aside ${title}`}>
        It stops for now and comes back to Waiting on you at the time you pick. A message in the thread brings it back
        sooner.
      </DialogHeading>
      <Field>
        <MwFieldLabel htmlFor="aside-until">Bring it back</MwFieldLabel>
        <OptionSelect
          id="aside-until"
          label="Bring it back"
          options={setAsideChoices.map(({ id, label }) => ({ value: id, label }))}
          value={choice}
          onChoose={setChoice}
        />
      </Field>
      {choice === 'date' && <Input type="date" aria-label="Date to bring it back" value={day} onValueChange={setDay} />}
      <MwDialogFooter>
        <Button variant="ghost" onClick={() => onOpenChange(false)}>
          Cancel
        </Button>
        <Button disabled={choice === 'date' && !day} onClick={set}>
          Set aside
        </Button>
      </MwDialogFooter>
    </Dialog>
  )
}
