import { useEffect, useEffectEvent, useState } from 'react'
import { type AccountNotDeleted, type DeleteCheck } from '#src/backend/account-endpoints.ts'
import { deleteAccount, failureMessage, signOut } from '#src/backend/backend.ts'
import { thenTypeCode } from '#src/forms/then-type-code.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { AccountDeletedDialog, DeleteAccountDialog } from './delete-account-dialog.tsx'

/** What has to be typed, as the backend takes it. */
const CONFIRM = 'DELETE'

/** Asks what the deletion needs, deletes the account, and leads back to signing in. */
export function DeleteAccountFlow({ onClose }: { readonly onClose: () => void }) {
  const [check, setCheck] = useState<DeleteCheck>()
  const [owned, setOwned] = useState<DeleteCheck['servers']>([])
  const [confirm, setConfirm] = useState('')
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  const [isSent, setSent] = useState(false)
  const [isDeleted, setDeleted] = useState(false)
  const [error, setError] = useFormError()
  const [isBusy, run] = useBusy(async (request: () => Promise<void>) => {
    setError('')
    try {
      await request()
    } catch (failure) {
      setError(failureMessage(failure))
      if (hasServers(failure)) setOwned(failure.servers)
    }
  })

  const askFirst = useEffectEvent(() =>
    run(async () => {
      const answer = await deleteAccount({ check: true })
      setCheck(answer)
      setOwned(answer?.servers ?? [])
    }),
  )
  useEffect(() => void askFirst(), [])

  const send = async () => {
    await thenTypeCode(deleteAccount({ send: true }))
    setSent(true)
  }
  const remove = async () => {
    await deleteAccount({
      confirm: CONFIRM,
      ...(password && { password }),
      ...(code.trim() && { code: code.trim() }),
    })
    setDeleted(true)
    await signOut().catch(() => {}) // the account is gone all the same; the dialog offers it again
  }

  if (isDeleted) return <AccountDeletedDialog busy={isBusy} error={error} onSignOut={() => void run(signOut)} />
  return (
    <DeleteAccountDialog
      proof={check?.proof}
      owned={owned.map(({ name }) => name)}
      confirm={confirm}
      password={password}
      code={code}
      sent={isSent}
      busy={isBusy}
      error={error}
      onConfirmChange={setConfirm}
      onPasswordChange={setPassword}
      onCodeChange={setCode}
      onSendCode={() => void run(send)}
      onSubmit={() => void run(remove)}
      onClose={onClose}
    />
  )
}

const hasServers = (failure: unknown): failure is AccountNotDeleted & { readonly servers: DeleteCheck['servers'] } =>
  failure instanceof Error && 'servers' in failure && Array.isArray(failure.servers)
