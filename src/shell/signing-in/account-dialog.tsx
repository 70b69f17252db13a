import type { ReactNode, SubmitEvent } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'

export type AccountFormProps = {
  readonly busy: boolean
  readonly error: string
  readonly onSubmit: () => void
  readonly onClose: () => void
}

type AccountDialogProps = AccountFormProps & {
  readonly title: string
  readonly description: string
  /** On the button that sends the form. */
  readonly action: string
  readonly complete: boolean
  /** The button beside it, which closes the dialog unless told otherwise. */
  readonly other?: Pick<ButtonProps, 'onClick'> & { readonly label: string }
  readonly children: ReactNode
}

/** A form about the person's own account. It stays, with what was typed, until it went through or is closed. */
export function AccountDialog(props: AccountDialogProps) {
  const { title, description, busy, error, action, complete, onSubmit, onClose, children } = props
  const { label, onClick } = props.other ?? { label: 'Not now', onClick: onClose }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (complete && !busy) onSubmit()
  }
  return (
    <OpenDialog onClose={onClose} initialFocus="input">
      <MwStack as="form" gap={4} noValidate data-agent-hidden="" onSubmit={submit}>
        <DialogHeading title={title}>{description}</DialogHeading>
        <MwStack gap={3}>{children}</MwStack>
        <FormError>{error}</FormError>
        <MwDialogFooter>
          <Button variant="ghost" disabled={busy && props.other !== undefined} onClick={onClick}>
            {label}
          </Button>
          <SubmitButton busy={busy} disabled={!complete}>
            {action}
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
