import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { markText } from '#src/places/marks/stored-mark.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ThreadInfo } from '../messages/use-thread-info.ts'

/** What whoever manages a thread can change. The details are read again after each change, also after a failed one. */
export function useThreadChanges({ id, serverId, archived }: ThreadInfo, refetch: () => void) {
  const { updateThread } = useRecords(channelRecords).commands
  const update = async (changes: { readonly archived?: boolean; readonly mark?: string | null }, fallback?: string) => {
    try {
      await resultOf(updateThread({ id, serverId, ...changes }, { direct: true }).result)
      return true
    } catch (error) {
      defaultToaster.error(failureMessage(error, fallback))
      return false
    } finally {
      refetch()
    }
  }
  return {
    setMark: (mark: PlaceMark | undefined) => void update({ mark: markText(mark) }, "Couldn't change the icon."),
    toggleArchived: async () => {
      if (!(await update({ archived: !archived }))) return
      const undo = { label: 'Undo', onAction: () => void update({ archived }) }
      defaultToaster(archived ? 'Thread unarchived' : 'Thread archived', { action: undo })
    },
  }
}
