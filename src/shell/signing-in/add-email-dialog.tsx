import { useState } from 'react'
import { addEmail } from '#src/backend/backend.ts'
import { isEmail } from '#src/lib/is-email.ts'
import { AccountDialog, type AccountFormProps } from './account-dialog.tsx'
import { addEmailFailures } from './account-failures.ts'
import { EmailField } from './account-fields.tsx'
import { saveLastEmail } from './last-email.ts'
import { useAccountAction } from './use-account-action.ts'

/** Asks for the address of an account that has none. */
export function AddEmailForm({ onClose }: { readonly onClose: () => void }) {
  const [email, setEmail] = useState('')
  const { progress, run } = useAccountAction()
  const submit = () =>
    void run(addEmailFailures, async () => {
      await addEmail(email)
      saveLastEmail(email)
      onClose()
    })
  return <AddEmailDialog {...progress} email={email} onEmailChange={setEmail} onSubmit={submit} onClose={onClose} />
}

type AddEmailDialogProps = AccountFormProps & {
  readonly email: string
  readonly onEmailChange: (email: string) => void
}

export const AddEmailDialog = ({ email, onEmailChange, ...rest }: AddEmailDialogProps) => (
  <AccountDialog
    {...rest}
    title="Add your email"
    description="You'll sign in with it and your password. Your username stays as it is."
    action="Add email"
    complete={isEmail(email)}
  >
    <EmailField value={email} onValueChange={onEmailChange} />
  </AccountDialog>
)
