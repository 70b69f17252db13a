import { useCallback } from 'react'
import { accountRecords } from '#modules/account/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { currentProfileId, toastFailure } from '#src/backend/backend.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'

/** Whom the person doesn't want to hear from. */
export function useBlocks() {
  const { commands } = useRecords(accountRecords)
  const me = currentProfileId()
  const { data } = useRecordsView(accountRecords, 'listBlocked', me === undefined ? undefined : { id: me })
  const isBlocked = useCallback((id: string) => data?.some(({ blockedId }) => blockedId === id) ?? false, [data])

  async function toggleBlock(blockedId: string, name: string) {
    if (!me) return
    const blocks = !isBlocked(blockedId)
    const { settled } = commands[blocks ? 'block' : 'unblock']({ id: me, blockedId }, { direct: true })
    const isDone = await toastFailure<object>(settled, blocks ? "Couldn't block." : "Couldn't unblock.")
    if (isDone) defaultToaster.success(`${blocks ? 'Blocked' : 'Unblocked'} @${name}`)
  }
  return { isBlocked, toggleBlock }
}
