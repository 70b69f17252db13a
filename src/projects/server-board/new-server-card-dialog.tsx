import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwDialogBody, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { sendingAll, useText } from '#src/host/drafts/use-text.ts'
import type { CardsProject } from './server-card-rows.ts'

const MAX_TITLE = 200

export type NewServerCardDialogProps = {
  /** Those that can be edited. */
  readonly projects: readonly CardsProject[]
  readonly initialProjectId: string
  readonly onNewCard: (project: CardsProject, title: string, textId: string) => Promise<void>
  readonly onClose: () => void
}

export function NewServerCardDialog({ projects, initialProjectId, onNewCard, onClose }: NewServerCardDialogProps) {
  const text = useText(textIn(MINE, 'new-server-card'))
  const [projectId, setProjectId] = useState(initialProjectId)
  const project = projects.find(({ id }) => id === projectId) ?? projects[0]
  const title = text.shown.trim()
  const add = (toProject: CardsProject) => sendingAll([text], id => onNewCard(toProject, title, id))
  const work = useDialogWork(add, { failure: 'Couldn’t make the card. Try again.', onClose })
  const { isBusy, error } = work
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (project && title) void work.run(project)
  }
  return (
    <OpenDialog onClose={onClose} render={<form onSubmit={submit} />} data-follow-ignore="">
      <MwDialogHeader>
        <MwDialogTitle>New card</MwDialogTitle>
      </MwDialogHeader>
      <MwDialogBody>
        <LabelledField label="Title" disabled={isBusy}>
          <Input
            name="title"
            autoFocus
            maxLength={MAX_TITLE}
            placeholder="What needs doing?"
            value={text.shown}
            onValueChange={text.write}
          />
        </LabelledField>
        <LabelledField label="Project" disabled={isBusy}>
          <OptionSelect
            label="Project"
            options={projects.map(({ id, name }) => ({ value: id, label: name }))}
            value={project?.id ?? null}
            onChoose={setProjectId}
          />
        </LabelledField>
        <FailureCallout>{error}</FailureCallout>
      </MwDialogBody>
      <MwDialogFooter>
        <CancelButton busy={isBusy} variant="ghost" onClick={onClose} />
        <Button type="submit" disabled={isBusy || !title || !project}>
          {isBusy ? 'Making…' : 'Make card'}
        </Button>
      </MwDialogFooter>
    </OpenDialog>
  )
}
