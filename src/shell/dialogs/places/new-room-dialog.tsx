import { directChatRecords } from '#modules/direct-chat/records.ts'
import { withFailureMessage } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { NewChatDialog, type NewChatRequest } from '#src/people/picker/new-chat-dialog.tsx'
import { useRecords } from '#src/records/records-binding.tsx'
import { useChatChoices } from './use-chat-choices.ts'

export type NewRoom = {
  /** Of the chat. */
  readonly id: string
  readonly name: string
  /** It begins with a call. */
  readonly voice: boolean
  /** The one other person in it. */
  readonly personId?: string
}

const MAX_OTHERS = 9

type NewRoomDialogProps = { readonly onDone: (room: NewRoom) => void; readonly onClose: () => void }

/** Starts a chat or a call with people and bots. */
export function NewRoomDialog({ onDone, onClose }: NewRoomDialogProps) {
  const { commands } = useRecords(directChatRecords)
  const choices = useChatChoices()

  // People and bots go in at once: a chat is known by them, and one with the people alone may be there already.
  const open = async ({ name, people, bots }: NewChatRequest) => {
    const members = [
      ...people.map(id => ({ id, kind: 'person' as const })),
      ...bots.map(id => ({ id, kind: 'bot' as const })),
    ]
    const chat = await settleCommand(commands.open({ members }, { direct: true }))
    // Where people have written, whoever comes for the new name's sake would read all of it.
    if (!name || chat.lastActivityAt) return chat
    return settleCommand(commands.rename({ id: chat.id, name }, { direct: true }))
  }
  const create = async (request: NewChatRequest) => {
    const voice = request.kind === 'voice'
    const fallback = voice ? "Couldn't start the voice room." : "Couldn't start the chat."
    const opening = withFailureMessage(open(request), fallback)
    arriveAt(opening.then(({ id }) => `dm:${id}`))
    const { answer: chat, isHere } = await waitHere(opening)
    if (!isHere) return
    const { id, name } = chat
    const { people, bots } = request
    const [personId] = people
    if (people.length === 1 && bots.length === 0) {
      const person = choices.people?.find(entry => entry.id === personId)
      onDone({ id, name: person?.member.name ?? 'Chat', voice, personId })
    } else {
      onDone({ id, name: name || (voice ? 'Voice room' : 'Chat'), voice })
    }
  }
  return <NewChatDialog {...choices} max={MAX_OTHERS} onCreate={create} onClose={onClose} />
}
