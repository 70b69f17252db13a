import { useState } from 'react'
import { claim, handleFromName } from '#src/backend/backend.ts'
import { FormHint } from '#src/forms/form-notes.tsx'
import { PasswordField } from '#src/forms/password-field.tsx'
import { isEmail } from '#src/lib/is-email.ts'
import { AccountDialog, type AccountFormProps } from './account-dialog.tsx'
import { claimFailures } from './account-failures.ts'
import { EmailField, NEW_PASSWORD_HINT, UsernameField } from './account-fields.tsx'
import { saveLastEmail } from './last-email.ts'
import { isNewPassword } from './typed-texts.ts'
import { useAccountAction } from './use-account-action.ts'

type ClaimAccountDialogProps = {
  /** What the account is needed for: "To make a bot". */
  readonly reason?: string
  readonly onClose: () => void
  readonly onClaimed: (email: string) => void
}

/** Turns a guest into somebody with an account. All that they have stays theirs. */
export function ClaimAccountDialog({ reason, onClose, onClaimed }: ClaimAccountDialogProps) {
  const [email, setEmail] = useState('')
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const { progress, run } = useAccountAction()
  const submit = () =>
    void run(claimFailures, async () => {
      await claim(email, name.trim(), password)
      saveLastEmail(email)
      onClaimed(email.trim())
    })
  return (
    <CreateAccountDialog
      {...progress}
      email={email}
      name={name}
      username={handleFromName(name)}
      password={password}
      reason={reason}
      onEmailChange={setEmail}
      onNameChange={setName}
      onPasswordChange={setPassword}
      onSubmit={submit}
      onClose={onClose}
    />
  )
}

type CreateAccountDialogProps = AccountFormProps & {
  readonly reason?: string
  readonly email: string
  /** As typed, and the username that it becomes. */
  readonly name: string
  readonly username: string
  readonly password: string
  readonly onEmailChange: (email: string) => void
  readonly onNameChange: (name: string) => void
  readonly onPasswordChange: (password: string) => void
}

export function CreateAccountDialog(props: CreateAccountDialogProps) {
  const { email, name, username, password, reason, onEmailChange, onNameChange, onPasswordChange, ...rest } = props
  return (
    <AccountDialog
      {...rest}
      title="Create your account"
      description={`${reason ? `${reason}, you need an account. ` : ''}Your servers, chats and bots stay as they are.`}
      action="Create account"
      complete={isEmail(email) && username !== '' && isNewPassword(password)}
    >
      <EmailField value={email} onValueChange={onEmailChange} />
      <UsernameField value={name} username={username} onValueChange={onNameChange} />
      <PasswordField autoComplete="new-password" value={password} onValueChange={onPasswordChange} />
      <FormHint>{NEW_PASSWORD_HINT}</FormHint>
    </AccountDialog>
  )
}
