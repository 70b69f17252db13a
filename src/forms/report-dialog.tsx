import { useState, type SubmitEvent } from 'react'
import { Field, LabelledField, MwFieldLabel } from '#design/fields/field.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { toastFailure } from '#src/backend/failure-message.ts'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { sendingAll, useText } from '#src/host/drafts/use-text.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { CancelButton } from './cancel-button.tsx'
import type { Saving } from './name-dialog.tsx'
import { SubmitButton } from './submit-button.tsx'
import { useBusy } from './use-busy.ts'

const MAX_NOTE_CHARS = 1000

export const reportReasons = [
  { value: 'spam', label: 'Spam' },
  { value: 'harassment', label: 'Harassment or bullying' },
  { value: 'hate', label: 'Hate' },
  { value: 'violence', label: 'Violence or threats' },
  { value: 'sexual', label: 'Sexual content' },
  { value: 'self_harm', label: 'Self-harm' },
  { value: 'illegal', label: 'Something illegal' },
  { value: 'other', label: 'Something else' },
] as const

export type Report = {
  readonly reason: (typeof reportReasons)[number]['value']
  readonly note?: string
  /** To the people who run the service, not to the server's moderators. */
  readonly toOperator: boolean
}

type ReportDialogProps = {
  /** Of whom or what is reported. By it, what was typed stays until it is sent. */
  readonly subjectId: string
  /** Who or what is reported. */
  readonly subject: string
  /** Where it happened, if that was in a server. */
  readonly serverName?: string
  /** A failure is shown as a notice. */
  readonly onSend: (report: Report) => Saving
  readonly onClose: () => void
}

export function ReportDialog({ subjectId, subject, serverName, onSend, onClose }: ReportDialogProps) {
  const [reason, setReason] = useState<Report['reason'] | null>(null)
  const note = useText(textIn(MINE, `report:${subjectId}`))
  const [toOperator, setToOperator] = useState(serverName === undefined)
  const [isBusy, send] = useBusy(async (report: Report) => {
    const { answer: isSent, isHere } = await waitHere(
      toastFailure(sendingAll([note], () => Promise.try<unknown, [Report]>(onSend, report)).then(() => true)),
    )
    if (isSent && isHere) onClose()
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    const written = note.text.trim()
    if (reason) void send({ reason, ...(written && { note: written }), toOperator })
  }
  const readers = toOperator
    ? 'The people who run harborloom read it. We aim to answer within 2 working days.'
    : `The moderators of ${serverName} read it.`

  return (
    <OpenDialog onClose={onClose} data-follow-ignore="">
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title={`Report ${subject}`}>{readers} They don't tell anyone who sent it.</DialogHeading>
        <LabelledField label="Reason">
          <OptionSelect placeholder="Choose a reason" options={reportReasons} value={reason} onChoose={setReason} />
        </LabelledField>
        <LabelledField label="What happened (optional)">
          <Textarea readOnly={isBusy} value={note.shown} maxLength={MAX_NOTE_CHARS} onValueChange={note.write} />
        </LabelledField>
        {serverName !== undefined && (
          <Field>
            <MwRow gap={2} wrap={false}>
              <Checkbox checked={toOperator} onCheckedChange={checked => setToOperator(checked === true)}>
                <MwCheckboxIndicator />
              </Checkbox>
              <MwFieldLabel>Send it to harborloom, not this server's moderators</MwFieldLabel>
            </MwRow>
          </Field>
        )}
        <MwDialogFooter>
          <CancelButton busy={isBusy} onClick={onClose} />
          <SubmitButton busy={isBusy} disabled={!reason} data-agent-confirm={`Reports ${subject} as you`}>
            Send report
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
