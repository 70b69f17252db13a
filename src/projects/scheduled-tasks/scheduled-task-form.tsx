import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, LabelledField, MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import type { Trigger } from '#modules/trigger/data.ts'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { copyText } from '#src/forms/copy-text.ts'
import { DialogForm } from '#src/forms/dialog-form.tsx'
import { OvertakenNotice } from '#src/forms/overtaken-notice.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useEdit } from '#src/forms/use-edit.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { ownTimeZone } from '#src/lib/time/date-format.ts'
import { RepeatFields } from './repeat-fields.tsx'
import {
  draftFromTask,
  draftIsComplete,
  newTaskDraft,
  type TaskKind,
  taskKinds,
  type ScheduledTaskDraft,
  whenOf,
} from './task-draft.ts'
import { useSaveTask } from './use-save-task.ts'
import { taskPlace } from './use-scheduled-tasks.ts'
import { newWebhookToken, WEBHOOK_PATH } from './webhook-token.ts'

/** What the backend takes. */
const MAX_CHARS = { name: 120, what: 4000, githubEvent: 300 }

const titles = {
  schedule: { make: 'New scheduled task', edit: 'Edit scheduled task' },
  github: { make: 'New GitHub routine', edit: 'Edit GitHub routine' },
  webhook: { make: 'New webhook routine', edit: 'Edit webhook routine' },
}

type ScheduledTaskFormProps = {
  readonly placeId: string
  /** Without one, a new task is made. */
  readonly task?: Trigger
  readonly onClose: () => void
  readonly onSaved?: (taskId: string) => void
}

/** What was written stays until the task has it. */
export function ScheduledTaskForm({ placeId, task, onClose, onSaved }: ScheduledTaskFormProps) {
  const [timeZone] = useState(ownTimeZone)
  /** The other fields follow the task, which somebody else may be changing too. */
  const [edited, setEdited] = useState<Partial<ScheduledTaskDraft>>({})
  const written = {
    name: useText(textIn(placeId, 'new-task:name')),
    what: useText(textIn(placeId, 'new-task:what')),
  }
  const placeOf = (field: string) => task && `${taskPlace(task)}:${field}`
  const changed = {
    name: useEdit({ value: task?.name ?? '', place: placeOf('name'), onSave: () => {} }),
    what: useEdit({ value: task?.what ?? '', place: placeOf('what'), onSave: () => {} }),
  }
  const draft = task
    ? { ...draftFromTask(task, timeZone), ...edited, name: changed.name.draft, what: changed.what.draft }
    : { ...newTaskDraft(timeZone), ...edited, name: written.name.shown, what: written.what.shown }
  const { isBusy, error, save } = useSaveTask(placeId, task)
  const change = (fields: Partial<ScheduledTaskDraft>) => setEdited(before => ({ ...before, ...fields }))
  const submit = async () => {
    if (!draftIsComplete(draft)) return
    const taken = task ? undefined : takeAll(Object.values(written))
    const { answer: savedId, isHere } = await waitHere(save(draft))
    if (savedId === undefined) taken?.refused()
    else if (taken) taken.told()
    else Object.values(changed).forEach(text => text.revert())
    if (savedId === undefined || !isHere) return
    onClose()
    onSaved?.(savedId)
  }
  const write = (field: keyof typeof written) => (text: string) =>
    task ? changed[field].edit(text) : written[field].write(text)
  const isOvertaken = Object.values(changed).some(({ status }) => status === 'overtaken')
  /** Somebody else has changed the text meanwhile. */
  const overtaken = ({ status, base, revert }: (typeof changed)['name']) =>
    status === 'overtaken' && <OvertakenNotice theirs={base} onKeepMine={() => void submit()} onTakeTheirs={revert} />
  const { kind, name, what } = draft
  return (
    <OpenDialog onClose={onClose} initialFocus="[name=name]" data-follow-ignore="">
      <DialogForm
        onSubmit={event => {
          event.preventDefault()
          if (!isOvertaken) void submit()
        }}
      >
        <DialogHeading title={titles[kind][task ? 'edit' : 'make']}>
          Each run starts a thread in this project with these words.
        </DialogHeading>
        <MwDialogBody>
          {!task && <KindField draft={draft} onChange={change} />}
          <LabelledField label="Name">
            <Input
              name="name"
              placeholder="Daily recap"
              maxLength={MAX_CHARS.name}
              value={name}
              onValueChange={write('name')}
            />
            {overtaken(changed.name)}
          </LabelledField>
          <LabelledField label="What to do">
            <Textarea
              name="what"
              rows={4}
              placeholder="Summarize yesterday’s check-ins and post what stands out."
              maxLength={MAX_CHARS.what}
              value={what}
              onValueChange={write('what')}
            />
            {overtaken(changed.what)}
          </LabelledField>
          {kind === 'schedule' && <RepeatFields draft={draft} onChange={next => change(whenOf(next))} />}
          {kind === 'github' && <GithubField draft={draft} onChange={change} />}
          {kind === 'webhook' && <TokenField draft={draft} taskId={task?.id} onChange={change} />}
          <FailureCallout>{error}</FailureCallout>
        </MwDialogBody>
        <MwDialogFooter>
          <CancelButton busy={isBusy} variant="ghost" onClick={onClose} />
          <SubmitButton busy={isBusy} disabled={!draftIsComplete(draft) || isOvertaken}>
            {task ? 'Save' : 'Make task'}
          </SubmitButton>
        </MwDialogFooter>
      </DialogForm>
    </OpenDialog>
  )
}

type FieldProps = {
  readonly draft: ScheduledTaskDraft
  readonly onChange: (fields: Partial<ScheduledTaskDraft>) => void
}

function KindField({ draft: { kind, webhookToken }, onChange }: FieldProps) {
  const pick = (picked: TaskKind) =>
    onChange({ kind: picked, ...(picked === 'webhook' && !webhookToken && { webhookToken: newWebhookToken() }) })
  return (
    <LabelledField label="Trigger">
      <OptionSelect
        label="Trigger"
        options={taskKinds.map(({ id, label }) => ({ value: id, label }))}
        value={kind}
        onChoose={pick}
      />
    </LabelledField>
  )
}

const GithubField = ({ draft, onChange }: FieldProps) => (
  <LabelledField label="GitHub event filter">
    <Input
      name="githubEvent"
      placeholder="pull_request.opened, release.published"
      maxLength={MAX_CHARS.githubEvent}
      value={draft.githubEvent}
      onValueChange={githubEvent => onChange({ githubEvent })}
    />
    <MwFieldDescription>
      Comma-separated events (<code>pull_request.opened</code>, <code>check_run.completed</code>,{' '}
      <code>release.published</code>, or <code>*</code>).
    </MwFieldDescription>
  </LabelledField>
)

function TokenField({ draft, taskId, onChange }: FieldProps & { readonly taskId: string | undefined }) {
  const { webhookToken } = draft
  const isNew = taskId === undefined
  return (
    <Field>
      <MwFieldLabel>
        {isNew ? 'Webhook bearer token (copy now — stored as a SHA-512 hash)' : 'Webhook bearer token'}
      </MwFieldLabel>
      {webhookToken ? (
        <MwRow gap={2} wrap={false}>
          <MwStack grow>
            <Input name="webhookToken" readOnly value={webhookToken} data-agent-secret="" />
          </MwStack>
          <OutlineButton onClick={() => copyText(webhookToken, 'Copied bearer token.', 'Couldn’t copy token.')}>
            Copy
          </OutlineButton>
        </MwRow>
      ) : (
        <MwRow>
          <OutlineButton onClick={() => onChange({ webhookToken: newWebhookToken() })}>Rotate token</OutlineButton>
        </MwRow>
      )}
      <MwFieldDescription>
        {isNew
          ? `After saving, open this routine to copy its Trigger ID and curl command for POST ${WEBHOOK_PATH}.`
          : `POST ${WEBHOOK_PATH} with Authorization: Bearer <token> and ${JSON.stringify({ triggerId: taskId })}.`}
      </MwFieldDescription>
    </Field>
  )
}
