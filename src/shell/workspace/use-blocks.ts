import { useCallback } from 'react'
import { accountRecords } from '#modules/account/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { currentProfileId, failureMessage } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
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
    try {
      const input = { id: me, blockedId }
      await (blocks ? settleCommand(commands.block(input)) : settleCommand(commands.unblock(input)))
      defaultToaster.success(`${blocks ? 'Blocked' : 'Unblocked'} @${name}`)
    } catch (error) {
      defaultToaster.error(failureMessage(error, blocks ? "Couldn't block." : "Couldn't unblock."))
    }
  }
  return { isBlocked, toggleBlock }
}
