import { channelRecords } from '#modules/channel/records.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { toastUndoable } from './toast-undoable.ts'

/** Sets a project aside or brings it back. */
export function useArchiveProject(serverId: string) {
  const { archive } = useRecords(channelRecords).commands
  return (id: string, archived: boolean) => {
    const set = (next: boolean) => settleCommand(archive({ id, serverId, archived: next }, { direct: true }))
    return toastUndoable(set, archived, next => (next ? 'Project archived.' : 'Project brought back.'))
  }
}
