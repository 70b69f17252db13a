import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { PasswordField } from '#src/forms/password-field.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { CodeField } from './account-fields.tsx'
import { isNewPassword, isResetCode } from './typed-texts.ts'
import type { WelcomeFormProps } from './welcome-form.tsx'

type ResetFormProps = Pick<WelcomeFormProps, 'email' | 'password' | 'busy' | 'error' | 'onPasswordChange'> & {
  /** A code was sent to the e-mail from here. */
  readonly emailed: boolean
  readonly onReset: (code: string, password: string) => void
  readonly onBack: () => void
}

/** Chooses a new password with a code. */
export function ResetForm(props: ResetFormProps) {
  const { email, password, emailed, busy, error, onPasswordChange, onReset, onBack } = props
  const [code, setCode] = useState('')
  const isComplete = isResetCode(code) && isNewPassword(password)
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete && !busy) onReset(code, password)
  }
  return (
    <MwStack as="form" gap={4} noValidate data-agent-hidden="" onSubmit={submit}>
      {emailed && <FormHint>If {email.trim()} has an account, a code is on its way. It works for 10 minutes.</FormHint>}
      <MwStack gap={3}>
        <CodeField
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person asked for this form
          autoFocus
          name="reset-code"
          label="Reset code"
          value={code}
          onValueChange={setCode}
        />
        <PasswordField
          label="New password"
          autoComplete="new-password"
          value={password}
          onValueChange={onPasswordChange}
        />
        <FormHint>8 characters or more.</FormHint>
      </MwStack>
      <FormError>{error}</FormError>
      <SubmitButton busy={busy} disabled={!isComplete}>
        Set password and sign in
      </SubmitButton>
      <Button variant="link" disabled={busy} onClick={onBack}>
        Back to sign in
      </Button>
    </MwStack>
  )
}
