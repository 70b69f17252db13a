import { useState, type SubmitEvent } from 'react'
import { Field, LabelledField, MwFieldLabel } from '#design/fields/field.tsx'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { toastFailure } from '#src/backend/failure-message.ts'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import { sendingAll, useText } from '#src/host/drafts/use-text.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { CancelButton } from './cancel-button.tsx'
import { SubmitButton } from './submit-button.tsx'
import { useBusy } from './use-busy.ts'

const MAX_REASON_CHARS = 300

type ConfirmDialogProps = {
  readonly title: string
  readonly description: string
  /** What happens, on the button: "Delete channel". */
  readonly action: string
  /** Has to be typed first, such as the name of what goes. */
  readonly typed?: string
  /** Asks for a reason, which stays there until it is sent. */
  readonly reasonPlace?: TextPlace
  /** The button has to be held for a while. */
  readonly hold?: boolean
  /** A failure is shown as a notice. */
  readonly onConfirm: (reason: string) => unknown
  readonly onClose: () => void
}

/** Asks before something that can't be taken back. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, description, action, typed, reasonPlace, hold, onConfirm, onClose } = props
  const [typedText, setTypedText] = useState('')
  const reason = useText(reasonPlace)
  const isShown = useIsShown()
  const [isBusy, confirm] = useBusy(async () => {
    await toastFailure(sendingAll([reason], () => Promise.try(onConfirm, reason.text)))
    if (isShown()) onClose()
  })
  const mayConfirm = typed === undefined || typedText === typed
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (mayConfirm && !hold) void confirm()
  }
  const button = { variant: 'destructive', 'data-agent-confirm': `${title} ${description}` } as const

  return (
    <AlertDialogRoot open onOpenChange={open => !open && onClose()}>
      <MwAlertDialogContent>
        <MwStack as="form" gap={4} onSubmit={submit}>
          <MwAlertDialogHeader>
            <MwAlertDialogTitle>{title}</MwAlertDialogTitle>
            <MwAlertDialogDescription>{description}</MwAlertDialogDescription>
          </MwAlertDialogHeader>
          {typed !== undefined && (
            <Field>
              <MwFieldLabel>{typed}</MwFieldLabel>
              <Input value={typedText} placeholder={typed} onValueChange={setTypedText} autoComplete="off" />
            </Field>
          )}
          {reasonPlace !== undefined && (
            <LabelledField label="Reason (optional)">
              <Input readOnly={isBusy} value={reason.shown} maxLength={MAX_REASON_CHARS} onValueChange={reason.write} />
            </LabelledField>
          )}
          <MwAlertDialogFooter>
            <CancelButton busy={isBusy} onClick={onClose} />
            {hold ? (
              <HoldButton
                {...button}
                type="button"
                disabled={isBusy || !mayConfirm}
                aria-busy={isBusy}
                onHold={() => void confirm()}
              >
                {`Hold to ${action.charAt(0).toLowerCase()}${action.slice(1)}`}
              </HoldButton>
            ) : (
              <SubmitButton {...button} busy={isBusy} disabled={!mayConfirm}>
                {action}
              </SubmitButton>
            )}
          </MwAlertDialogFooter>
        </MwStack>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
}
