import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwDialogBody, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { FailureCallout } from '../rows/failure-callout.tsx'
import type { CardsProject } from './server-card-rows.ts'

const MAX_TITLE = 200

type NewServerCardDialogProps = {
  /** Those that can be edited. */
  readonly projects: readonly CardsProject[]
  readonly initialProjectId: string
  readonly onNewCard: (project: CardsProject, title: string) => Promise<void>
  readonly onClose: () => void
}

export function NewServerCardDialog({ projects, initialProjectId, onNewCard, onClose }: NewServerCardDialogProps) {
  const [text, setText] = useState('')
  const [projectId, setProjectId] = useState(initialProjectId)
  const [failure, setFailure] = useState<string>()
  const project = projects.find(({ id }) => id === projectId) ?? projects[0]
  const title = text.trim()
  const [isBusy, make] = useBusy(async () => {
    if (!project || !title) return
    setFailure(undefined)
    try {
      await onNewCard(project, title)
      onClose()
    } catch (error) {
      setFailure(failureMessage(error, 'Couldn’t make the card. Try again.'))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    void make()
  }
  return (
    <DialogRoot open onOpenChange={open => !open && !isBusy && onClose()}>
      <MwDialogContent render={<form onSubmit={submit} />} data-follow-ignore="">
        <MwDialogHeader>
          <MwDialogTitle>New card</MwDialogTitle>
        </MwDialogHeader>
        <MwDialogBody>
          <Field disabled={isBusy}>
            <MwFieldLabel>Title</MwFieldLabel>
            <Input
              name="title"
              autoFocus
              maxLength={MAX_TITLE}
              placeholder="What needs doing?"
              value={text}
              onValueChange={setText}
            />
          </Field>
          <Field disabled={isBusy}>
            <MwFieldLabel>Project</MwFieldLabel>
            <OptionSelect
              label="Project"
              options={projects.map(({ id, name }) => ({ value: id, label: name }))}
              value={project?.id ?? null}
              onChoose={setProjectId}
            />
          </Field>
          <FailureCallout>{failure}</FailureCallout>
        </MwDialogBody>
        <MwDialogFooter>
          <Button type="button" variant="ghost" disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" disabled={isBusy || !title || !project}>
            {isBusy ? 'Making…' : 'Make card'}
          </Button>
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}
