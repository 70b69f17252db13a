import { signOut } from '#src/backend/backend.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { AddEmailForm } from '../signing-in/add-email-dialog.tsx'
import { ClaimAccountDialog } from '../signing-in/claim-account-dialog.tsx'
import { askSignInNext } from '../signing-in/sign-in-gate.tsx'
import { VerifyEmailDialog } from '../signing-in/verify-email-dialog.tsx'
import type { DialogProps } from './dialog-props.ts'

/** An account first, then its address, and then what it was needed for. */
export const Claim = ({ request: { reason, then }, workspace, onClose }: DialogProps<'claim'>) => (
  <ClaimAccountDialog
    reason={reason}
    onClose={onClose}
    // oxlint-disable-next-line unicorn/no-thenable -- nobody awaits a dialog
    onClaimed={email => workspace.setDialog({ kind: 'verify', email, then })}
  />
)

export const Verify = ({ request: { email, then }, onClose }: DialogProps<'verify'>) => (
  <VerifyEmailDialog
    email={email}
    onClose={onClose}
    onVerified={() => {
      onClose()
      then?.()
    }}
  />
)

export const AddEmail = ({ onClose }: DialogProps<'addEmail'>) => <AddEmailForm onClose={onClose} />

export const GuestSignIn = ({ onClose }: DialogProps<'guestSignIn'>) => (
  <ConfirmDialog
    title="Sign in to another account?"
    description="This guest account and its servers stay behind, and you can't get back to them. To keep them, create an account instead."
    action="Sign in"
    onConfirm={() => {
      askSignInNext()
      return signOut()
    }}
    onClose={onClose}
  />
)
