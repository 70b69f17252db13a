import { type SubmitEvent, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Reveal } from '#design/motion/reveal.tsx'
import type { Provider } from '#src/backend/session-sign-in.ts'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { PasswordField } from '#src/forms/password-field.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { isEmail } from '#src/lib/is-email.ts'
import { HOLDS_TEXT, isTyping } from '#src/lib/steps.ts'
import { EmailField, NEW_PASSWORD_HINT, UsernameField } from './account-fields.tsx'
import { ForgottenPassword } from './forgotten-password.tsx'
import { isNewPassword } from './typed-texts.ts'
import type { WelcomeFormProps } from './welcome-form.tsx'

type SignInFormProps = WelcomeFormProps & {
  /** Shows the form for a new password. `emailed`: a code is on its way. */
  readonly onCode: (emailed: boolean) => void
}

const PROVIDERS: readonly (readonly [Provider, string])[] = [
  ['google', 'Google'],
  ['discord', 'Discord'],
]

/** Signs in with an account, or makes one. */
export function SignInForm(props: SignInFormProps) {
  const { invite, email, name, username, password, create = false, busy, error } = props
  const { onEmailChange, onNameChange, onPasswordChange, onCreateChange, onSubmit, onProvider } = props
  const [isForgotten, setForgotten] = useState(false)
  const [isInBrowser, setInBrowser] = useState(false)
  // The rest of a sentence is for no field here: its writer's session may have ended elsewhere.
  const [first] = useState(() => (isTyping() ? undefined : email ? 'password' : 'email'))
  const isComplete = isEmail(email) && (create ? username !== '' && isNewPassword(password) : password !== '')

  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete && !busy) onSubmit()
  }
  const setCreate = (next: boolean) => {
    setForgotten(false)
    onCreateChange(next)
  }

  return (
    <MwStack as="form" gap={4} noValidate data-agent-hidden="" onSubmit={submit}>
      <MwStack gap={3}>
        {/* oxlint-disable-next-line jsx-a11y/no-autofocus -- the screen is nothing but this form */}
        <EmailField autoFocus={first === 'email'} value={email} onValueChange={onEmailChange} />
        <Reveal show={create}>
          <UsernameField value={name} username={username} onValueChange={onNameChange} />
        </Reveal>
        <PasswordField
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the e-mail is filled in already
          autoFocus={first === 'password'}
          autoComplete={create ? 'new-password' : 'current-password'}
          value={password}
          onValueChange={onPasswordChange}
          // What is typed behind Enter is for what comes next.
          {...(busy && { [HOLDS_TEXT]: '' })}
        />
        {create && <FormHint>{NEW_PASSWORD_HINT}</FormHint>}
      </MwStack>
      <FormError>{error}</FormError>
      <SubmitButton busy={busy} disabled={!isComplete}>
        {`${create ? 'Create account' : 'Sign in'}${invite ? ' and join' : ''}`}
      </SubmitButton>
      {onProvider && (
        <MwStack>
          {PROVIDERS.map(([provider, label]) => (
            <OutlineButton
              key={provider}
              disabled={busy}
              onClick={() => {
                setInBrowser(true)
                onProvider(provider)
              }}
            >
              Continue with {label}
            </OutlineButton>
          ))}
          {isInBrowser && <FormHint>Finish in your browser. harborloom signs you in when you're done.</FormHint>}
        </MwStack>
      )}
      {create ? (
        <Button variant="link" disabled={busy} onClick={() => setCreate(false)}>
          I already have an account
        </Button>
      ) : (
        <MwRow justify="between">
          <Button variant="link" disabled={busy} aria-expanded={isForgotten} onClick={() => setForgotten(!isForgotten)}>
            Forgot password?
          </Button>
          <Button variant="link" disabled={busy} onClick={() => setCreate(true)}>
            Create an account
          </Button>
        </MwRow>
      )}
      {isForgotten && !create && <ForgottenPassword {...props} onClose={() => setForgotten(false)} />}
    </MwStack>
  )
}
