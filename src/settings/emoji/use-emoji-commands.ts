import { serverRecords } from '#modules/server/records.ts'
import { toastFailure, withFailureMessage } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { uploadServerPicture } from '../server/server-picture.ts'
import { emojiNameOf } from './emoji-name.ts'

const direct = { direct: true } as const

export function useEmojiCommands(id: string) {
  const { createEmoji, renameEmoji } = useRecords(serverRecords).commands
  return {
    add: async (file: File) => {
      const key = await toastFailure(uploadServerPicture(id, file))
      if (key) await toastFailure(settleCommand(createEmoji({ id, name: emojiNameOf(file.name), key }, direct)))
    },
    rename: (emojiId: string, name: string) =>
      withFailureMessage(settleCommand(renameEmoji({ id, emojiId, name }, direct)), "Couldn't rename it. Try again."),
  }
}
