import { type SubmitEvent, useState } from 'react'
import { LabelledField, MwFieldset } from '#design/fields/field.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { cardFromMessage } from '#modules/card/card-from-message.ts'
import { type Card, cardPriorities } from '#modules/card/data.ts'
import { cardPriorityLabels } from '#modules/card/labels.ts'
import { cardRecords } from '#modules/card/records.ts'
import { sourcePlaceLabel } from '#modules/card/source-place.ts'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwGrid, MwStack } from '#design/layout/stacks.tsx'
import { MwTicketPriority } from '#design/ticket/ticket-marks.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { sendingAll, useText } from '#src/host/drafts/use-text.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { CardProject } from './card-projects.ts'

/** The message that a card is made from. */
export type CardSource = {
  readonly messageId: string
  readonly placeId: string
  readonly text: string
  readonly authorName?: string
  readonly placeLabel?: string
}

type CardFromMessageDialogProps = {
  readonly source: CardSource
  /** At least one. */
  readonly projects: readonly CardProject[]
  readonly currentProjectId?: string
  readonly onCreated: (card: Card) => void
  readonly onClose: () => void
}

const MAX_TITLE_CHARS = 200
const MAX_BODY_CHARS = 20_000

/** Makes a card that quotes a message. What was typed stays until the card is there. */
export function CardFromMessageDialog(props: CardFromMessageDialogProps) {
  const { source, projects, currentProjectId, onCreated, onClose } = props
  const { commands } = useRecords(cardRecords)
  const [draft] = useState(() => cardFromMessage(source))
  const [chosenId, setChosenId] = useState(currentProjectId)
  const [priority, setPriority] = useState<Card['priority']>('none')
  const placeOf = (field: string) => textIn(MINE, `card-of:${source.messageId}:${field}`)
  const title = useText(placeOf('title'), draft.title)
  const body = useText(placeOf('body'), draft.body)
  const projectId = (projects.find(({ id }) => id === chosenId) ?? projects[0])?.id
  const keyed = useKeyed()
  const create = async (inProject: string) => {
    const { messageId: sourceMessageId, placeId: sourcePlaceId } = source
    const text = body.text.trim()
    const fields = { projectId: inProject, title: title.text.trim(), ...(text && { body: text }), priority }
    const card = { ...fields, sourceMessageId, sourcePlaceId }
    const target = `${inProject}:${sourceMessageId}`
    const send = (key: string) => commands.create(card, directRequest('card.from-msg', target, key)).settled
    onCreated(await sendingAll([title, body], () => keyed('create', send, { sent: card })))
  }
  const work = useDialogWork(create, { failure: 'Couldn’t create the card. Try again.', onClose })
  const { isBusy, error } = work
  const isComplete = projectId !== undefined && title.shown.trim() !== ''
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete) void work.run(projectId)
  }

  return (
    <OpenDialog onClose={onClose} initialFocus="input[name=title]">
      <MwStack as="form" gap={4} noValidate onSubmit={submit}>
        <DialogHeading title="Create card">{originOf(source)}</DialogHeading>
        <MwFieldset disabled={isBusy}>
          <CardProjectFields
            projects={projects}
            projectId={projectId}
            priority={priority}
            disabled={isBusy}
            onProjectChange={setChosenId}
            onPriorityChange={setPriority}
          />
          <LabelledField label="Title">
            <Input name="title" maxLength={MAX_TITLE_CHARS} value={title.shown} onValueChange={title.write} />
          </LabelledField>
          <LabelledField label="Body">
            <Textarea rows={5} maxLength={MAX_BODY_CHARS} value={body.shown} onValueChange={body.write} />
          </LabelledField>
        </MwFieldset>
        <FailureCallout>{error}</FailureCallout>
        <MwDialogFooter>
          <CancelButton busy={isBusy} onClick={onClose} />
          <SubmitButton busy={isBusy} disabled={!isComplete}>
            {isBusy ? 'Creating…' : 'Create card'}
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}

function originOf({ authorName, placeLabel = '', placeId }: CardSource) {
  if (!authorName) return sourcePlaceLabel(placeId, placeLabel)
  return placeLabel ? `From ${authorName} in ${placeLabel}` : `From ${authorName}`
}

type CardProjectFieldsProps = {
  readonly projects: readonly CardProject[]
  readonly projectId?: string
  readonly priority: Card['priority']
  readonly disabled: boolean
  readonly onProjectChange: (projectId: string) => void
  readonly onPriorityChange: (priority: Card['priority']) => void
}

/** Where the card goes and how much it matters. */
export function CardProjectFields(props: CardProjectFieldsProps) {
  const { projects, projectId, priority, disabled, onProjectChange, onPriorityChange } = props
  const servers = new Set(projects.flatMap(({ serverName }) => serverName || []))
  const labelOf = ({ name, serverName }: CardProject) =>
    servers.size > 1 && serverName ? `${name} · ${serverName}` : name
  return (
    <MwGrid columns={2}>
      <LabelledField label="Project">
        <OptionSelect
          placeholder="Choose a project"
          options={projects.map(project => ({ value: project.id, label: labelOf(project) }))}
          value={projectId ?? null}
          disabled={disabled}
          onChoose={onProjectChange}
        />
      </LabelledField>
      <LabelledField label="Priority">
        <Select<Card['priority']>
          value={priority}
          disabled={disabled}
          onValueChange={value => value !== null && onPriorityChange(value)}
        >
          <MwSelectTrigger />
          <MwSelectContent>
            {cardPriorities.map(known => (
              <MwSelectItem key={known} value={known} label={cardPriorityLabels[known]}>
                <MwTicketPriority priority={known} /> {cardPriorityLabels[known]}
              </MwSelectItem>
            ))}
          </MwSelectContent>
        </Select>
      </LabelledField>
    </MwGrid>
  )
}
