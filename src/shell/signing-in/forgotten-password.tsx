import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { isEmail } from '#src/lib/is-email.ts'
import type { WelcomeFormProps } from './welcome-form.tsx'

type ForgottenPasswordProps = Pick<WelcomeFormProps, 'email' | 'busy' | 'onSendCode' | 'onReset'> & {
  readonly onCode: (emailed: boolean) => void
  readonly onClose: () => void
}

/** The ways to a code that lets somebody choose a new password. */
export function ForgottenPassword({ email, busy, onSendCode, onReset, onCode, onClose }: ForgottenPasswordProps) {
  const isKnown = isEmail(email)
  const goOn = (emailed: boolean) => {
    onClose()
    onCode(emailed)
  }
  return (
    <MwStack role="status" align="start">
      {onSendCode && (
        <>
          <FormHint>
            {isKnown ? `We'll email a code to ${email.trim()}.` : "Type your email above, and we'll email you a code."}
          </FormHint>
          <Button
            variant="link"
            disabled={busy || !isKnown}
            onClick={async () => {
              if (await onSendCode()) goOn(true)
            }}
          >
            Email me a code
          </Button>
        </>
      )}
      <FormHint>The owner or an admin of your server can also make you a code from the member list.</FormHint>
      {onReset && (
        <Button variant="link" onClick={() => goOn(false)}>
          I have a code
        </Button>
      )}
    </MwStack>
  )
}
