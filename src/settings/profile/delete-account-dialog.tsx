import type { SubmitEvent } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent, OpenDialog } from '#design/overlays/dialog.tsx'
import { Text } from '#design/type/text.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { DeleteCheck } from '#src/backend/account-endpoints.ts'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { PasswordField } from '#src/forms/password-field.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'

type DeleteAccountDialogProps = {
  /** How the person shows that it is them; unknown until the backend has said so. */
  readonly proof?: DeleteCheck['proof']
  /** Names of the servers that have to be handed on first. */
  readonly owned: readonly string[]
  readonly confirm: string
  readonly password: string
  readonly code: string
  /** The code is on its way to them. */
  readonly sent: boolean
  readonly busy: boolean
  readonly error: string
  readonly onConfirmChange: (text: string) => void
  readonly onPasswordChange: (password: string) => void
  readonly onCodeChange: (code: string) => void
  readonly onSendCode: () => void
  readonly onSubmit: () => void
  readonly onClose: () => void
}

export function DeleteAccountDialog(props: DeleteAccountDialogProps) {
  const { owned, confirm, busy, error, onConfirmChange, onSubmit, onClose } = props
  const isOwner = owned.length > 0
  const isComplete = !isOwner && confirm.trim().toUpperCase() === 'DELETE' && hasProof(props)
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete && !busy) onSubmit()
  }
  return (
    <OpenDialog onClose={() => busy || onClose()} initialFocus="input">
      <MwStack as="form" gap={4} noValidate data-agent-hidden="" onSubmit={submit}>
        <DialogHeading title="Delete your account">This can't be undone.</DialogHeading>
        {isOwner ? (
          <>
            <Text as="p">
              You own {owned.length === 1 ? 'a server' : `${owned.length} servers`}: {owned.join(', ')}.
            </Text>
            <Text as="p">
              Hand each one to a member from its settings, under People, or delete it. Then come back here.
            </Text>
          </>
        ) : (
          <>
            <Text as="p">
              What goes: your sign-in, profile, picture, bots you made (in every server), their routines, your settings
              and your paid plan.
            </Text>
            <Text as="p">What stays: your past messages, shown as "Deleted user", with the files in them.</Text>
            <Proof {...props} />
            <Input
              aria-label="Type DELETE to confirm"
              placeholder="Type DELETE to confirm"
              autoCapitalize="characters"
              autoComplete="off"
              spellCheck={false}
              value={confirm}
              onValueChange={onConfirmChange}
            />
          </>
        )}
        <FormError>{error}</FormError>
        <MwDialogFooter>
          <OutlineButton disabled={busy} onClick={onClose}>
            Cancel
          </OutlineButton>
          {!isOwner && (
            <SubmitButton
              variant="destructive"
              busy={busy}
              disabled={!isComplete}
              data-agent-confirm="This can't be undone."
            >
              Delete account
            </SubmitButton>
          )}
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}

const SIX_DIGITS = /^\d{6}$/

function hasProof({ proof, password, code }: DeleteAccountDialogProps): boolean {
  if (proof === 'password') return password !== ''
  return proof === 'none' || (proof === 'code' && SIX_DIGITS.test(code.trim()))
}

function Proof(props: DeleteAccountDialogProps) {
  const { proof = 'password', password, code, sent, busy, onPasswordChange, onCodeChange, onSendCode } = props
  if (proof === 'none') return null
  if (proof === 'password')
    return <PasswordField value={password} autoComplete="current-password" onValueChange={onPasswordChange} />
  return (
    <MwStack gap={2}>
      <FormHint>
        {sent ? 'We emailed you a code. It works for 10 minutes.' : "We'll email you a code to make sure it's you."}
      </FormHint>
      <MwRow wrap={false} gap={2}>
        <Input
          aria-label="Code"
          placeholder="Code"
          autoComplete="one-time-code"
          inputMode="numeric"
          maxLength={40}
          value={code}
          onValueChange={onCodeChange}
        />
        <OutlineButton disabled={busy} onClick={onSendCode}>
          {sent ? 'Send again' : 'Send code'}
        </OutlineButton>
      </MwRow>
    </MwStack>
  )
}

type AccountDeletedDialogProps = {
  readonly busy: boolean
  readonly error: string
  readonly onSignOut: () => void
}

/** The account is gone, but this computer couldn't be signed out yet. */
export const AccountDeletedDialog = ({ busy, error, onSignOut }: AccountDeletedDialogProps) => (
  <DialogRoot open>
    <MwDialogContent showCloseButton={false}>
      <DialogHeading title="Your account is deleted">All that is left is to sign out on this computer.</DialogHeading>
      <FormError>{error && "Couldn't sign out. Check your connection and try again."}</FormError>
      <MwDialogFooter>
        <Button disabled={busy} aria-busy={busy} onClick={onSignOut}>
          {busy ? 'Signing out…' : 'Sign out'}
        </Button>
      </MwDialogFooter>
    </MwDialogContent>
  </DialogRoot>
)
