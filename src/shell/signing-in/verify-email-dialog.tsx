import { useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { verifyEmail } from '#src/backend/backend.ts'
import { FormHint } from '#src/forms/form-notes.tsx'
import { thenTypeCode } from '#src/forms/then-type-code.ts'
import { AccountDialog, type AccountFormProps } from './account-dialog.tsx'
import { verifyFailures } from './account-failures.ts'
import { CodeField } from './account-fields.tsx'
import { isEmailedCode } from './typed-texts.ts'
import { useAccountAction } from './use-account-action.ts'

type VerifyEmailDialogProps = {
  /** Empty when the page doesn't know it. */
  readonly email: string
  readonly onClose: () => void
  /** Instead of `onClose`, once the address is known to be theirs. */
  readonly onVerified?: () => void
}

/** Finds out by a code whether the person reads what is sent to their address. */
export function VerifyEmailDialog({ email, onClose, onVerified = onClose }: VerifyEmailDialogProps) {
  const [code, setCode] = useState('')
  const [isSent, setSent] = useState(false)
  const { progress, run } = useAccountAction()
  const send = () =>
    void run(verifyFailures, async () => {
      await thenTypeCode(verifyEmail())
      setSent(true)
    })
  const submit = () =>
    void run(verifyFailures, async () => {
      await verifyEmail(code.trim())
      defaultToaster.success('Your email is verified. You have $2 of free starter credit for bots.')
      onVerified()
    })
  return (
    <VerifyEmailView
      {...progress}
      email={email}
      code={code}
      sent={isSent}
      onCodeChange={setCode}
      onSend={send}
      onSubmit={submit}
      onClose={onClose}
    />
  )
}

type VerifyEmailViewProps = AccountFormProps & {
  readonly email: string
  readonly code: string
  /** A code was sent from here. */
  readonly sent: boolean
  readonly onCodeChange: (code: string) => void
  readonly onSend: () => void
}

export function VerifyEmailView({ email, code, sent, onCodeChange, onSend, ...rest }: VerifyEmailViewProps) {
  const address = email || 'your email'
  return (
    <AccountDialog
      {...rest}
      title="Verify your email"
      description="Verify your email to get $2 of free starter credit for bots."
      action="Verify"
      complete={isEmailedCode(code)}
      other={{ label: sent ? 'Send a new code' : 'Send code', onClick: onSend }}
    >
      <FormHint>
        {sent ? `We sent a code to ${address}. It works for 10 minutes.` : `We'll email a code to ${address}.`}
      </FormHint>
      <CodeField name="verify-code" label="Code" value={code} onValueChange={onCodeChange} />
    </AccountDialog>
  )
}
