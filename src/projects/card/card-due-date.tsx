import { type KeyboardEvent, useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { LabelledField, MwFieldError } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import type { Card } from '#modules/card/data.ts'
import { dueDateText, isDueDate } from '#modules/card/due-date.ts'
import { cardRecords } from '#modules/card/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useRecords } from '#src/records/records-binding.tsx'

const NO_DATE = 'Enter a valid date.'

type CardDueDateProps = { readonly card: Card; readonly canEdit: boolean }

/** Saves each whole date that is typed. */
export function CardDueDate({ card, canEdit }: CardDueDateProps) {
  const { projectId, id, dueAt } = card
  const { commands } = useRecords(cardRecords)
  const saved = dueDateText(dueAt)
  const [{ base, draft }, setDates] = useState({ base: saved, draft: saved })
  const [error, setError] = useState<string>()
  // What is being typed stays, and so does the reason why a date was refused and taken back.
  if (saved !== base) setDates({ base: saved, draft: draft === base ? saved : draft })

  const save = async (day: string) => {
    const { result } = commands.setDueDate({ projectId, id, dueAt: day || undefined }, { replaces: card })
    const settled = await result
    if (settled.ok) return
    const fallback = `Couldn’t ${day ? 'save' : 'clear'} the due date. Try again.`
    setError(failureMessage(settled.error, fallback))
  }
  const type = (text: string, isWhole: boolean) => {
    setDates({ base, draft: text })
    setError(undefined)
    if (isWhole && text !== saved && (text === '' || isDueDate(text))) void save(text)
  }
  const leave = (input: HTMLInputElement) => {
    if (input.validity.badInput || (draft && !isDueDate(draft))) setError(NO_DATE)
  }
  const restore = (event: KeyboardEvent<HTMLInputElement>) => {
    const { currentTarget: input } = event
    const isChanged = draft !== saved || error !== undefined || input.validity.badInput
    if (event.key !== 'Escape' || !isChanged) return
    event.preventDefault()
    event.stopPropagation()
    // A half typed date has no value that React could take back.
    input.value = saved
    setDates({ base, draft: saved })
    setError(undefined)
  }
  return (
    <LabelledField label="Due date" disabled={!canEdit} invalid={error !== undefined}>
      <MwRow gap={1} wrap={false}>
        <MwStack grow>
          <Input
            type="date"
            name="dueAt"
            value={draft}
            onChange={({ currentTarget: { value, validity } }) => type(value, !validity.badInput)}
            onBlur={event => leave(event.currentTarget)}
            onKeyDown={restore}
          />
        </MwStack>
        {canEdit && dueAt && <QuietButton onClick={() => type('', true)}>Clear</QuietButton>}
      </MwRow>
      {error && <MwFieldError>{error}</MwFieldError>}
    </LabelledField>
  )
}
