import { type SubmitEvent, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwSelectContent, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { MemoryKind } from '#modules/memory/data.ts'
import { memoryRecords } from '#modules/memory/records.ts'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { errorText } from '#src/lib/error-text.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { kindItems } from './memory-entry.tsx'
import { isMemoryKind, memoryWriteProblem } from './memory-words.ts'

type AddMemoryEntryProps = {
  readonly placeId: string
  /** The names in use. */
  readonly taken: readonly string[]
  readonly onAdded: (name: string) => void
}

/** What was typed stays until the entry is there. */
export function AddMemoryEntry({ placeId, taken, onAdded }: AddMemoryEntryProps) {
  const { commands } = useRecords(memoryRecords)
  const [isOpen, setOpen] = useState(false)
  const fields = {
    name: useText(textIn(placeId, `new-memory:${placeId}:name`)),
    description: useText(textIn(placeId, `new-memory:${placeId}:description`)),
    text: useText(textIn(placeId, `new-memory:${placeId}:text`)),
  }
  const [type, setType] = useState<MemoryKind>('project')
  const [problem, setProblem] = useState<ReturnType<typeof memoryWriteProblem>>()
  const name = fields.name.shown.trim()
  const description = fields.description.shown.trim()
  const text = fields.text.shown
  const isComplete = Boolean(name && description && text.trim())
  const isTaken = taken.includes(name)
  /** The person knows that they replace an entry: one that has just come may not have been seen. */
  const [isKnown, setKnown] = useState(isTaken)

  const isShown = useIsShown(isOpen)
  const [isBusy, add] = useBusy(async () => {
    setProblem(undefined)
    const written = takeAll(Object.values(fields))
    const replaces = isKnown ? undefined : null
    const { result } = commands.write({ placeId, name, description, type, text }, { direct: true, replaces })
    const { answer: settled, isHere } = await waitHere(result)
    if (!settled.ok) {
      written.refused()
      if (isOvertaken(settled.error)) setKnown(true)
      const message = errorText(settled.error, '')
      const { title, detail } = memoryWriteProblem({ code: settled.error.code, message })
      if (!isShown()) return void defaultToaster.error({ title, description: detail })
      return setProblem({ title, detail })
    }
    written.told()
    if (!isHere) return
    setOpen(false)
    onAdded(name)
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete) void add()
  }
  return (
    <>
      <IconButton
        icon="plus"
        size="icon"
        aria-label="Add an entry"
        title="Add an entry"
        onClick={() => setOpen(true)}
      />
      <Dialog open={isOpen} onOpenChange={setOpen} render={<form onSubmit={submit} />} data-follow-ignore="">
        <DialogHeading title="Add an entry">Write what the project would otherwise have to ask again.</DialogHeading>
        <MwDialogBody>
          <LabelledField label="Name">
            <Input
              name="name"
              readOnly={isBusy}
              value={fields.name.shown}
              onValueChange={text => {
                fields.name.write(text)
                setKnown(taken.includes(text.trim()))
              }}
            />
          </LabelledField>
          {isTaken && (
            <Callout variant="information">
              <MwCalloutTitle>This name is already used</MwCalloutTitle>
              <MwCalloutDescription>Saving replaces the entry called “{name}”.</MwCalloutDescription>
            </Callout>
          )}
          <LabelledField label="Description">
            <Input
              name="description"
              placeholder="One line that says what it holds"
              readOnly={isBusy}
              value={fields.description.shown}
              onValueChange={fields.description.write}
            />
          </LabelledField>
          <LabelledField label="Type">
            <Select value={type} onValueChange={value => value && isMemoryKind(value) && setType(value)}>
              <MwSelectTrigger aria-label="Type" />
              <MwSelectContent>{kindItems}</MwSelectContent>
            </Select>
          </LabelledField>
          <LabelledField label="What’s remembered">
            <Textarea name="text" rows={5} readOnly={isBusy} value={text} onValueChange={fields.text.write} />
          </LabelledField>
          {problem && <FailureCallout title={problem.title}>{problem.detail}</FailureCallout>}
        </MwDialogBody>
        <MwDialogFooter>
          <CancelButton busy={isBusy} variant="ghost" onClick={() => setOpen(false)} />
          <SubmitButton busy={isBusy} disabled={!isComplete}>
            {isTaken ? 'Replace entry' : 'Add'}
          </SubmitButton>
        </MwDialogFooter>
      </Dialog>
    </>
  )
}
