import { PickPeopleDialog } from '#src/people/picker/pick-people-dialog.tsx'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { useChatChoices } from './use-chat-choices.ts'

const MAX_PEOPLE = 10
/** In a chat that lists nobody. */
const PAIR = 2
/** Tells bots from people among the picked ids. */
const BOT = 'bot:'

type AddToGroupDialogProps = {
  readonly group: Pick<ChatNativeDm, 'group'> & { readonly user: { readonly name: string } }
  readonly onPick: (picked: { readonly people: readonly string[]; readonly bots: readonly string[] }) => void
  readonly onClose: () => void
}

/** Picks who joins a group. */
export function AddToGroupDialog({ group, onPick, onClose }: AddToGroupDialogProps) {
  const { people, bots = [], ...loading } = useChatChoices()
  const inside = group.group?.members.map(({ id }) => id) ?? []
  const choices = people && [
    ...people.filter(({ id }) => !inside.includes(id)),
    ...bots.map(bot => ({ ...bot, id: BOT + bot.id })),
  ]
  const pick = (ids: readonly string[]) =>
    onPick({
      people: ids.filter(id => !id.startsWith(BOT)),
      bots: ids.filter(id => id.startsWith(BOT)).map(id => id.slice(BOT.length)),
    })
  return (
    <PickPeopleDialog
      {...loading}
      title={`Add people to ${group.user.name}`}
      description="They'll see the group's messages from before they joined."
      people={choices}
      max={MAX_PEOPLE - (inside.length || PAIR) + bots.length}
      action={() => 'Add to group'}
      onPick={pick}
      onClose={onClose}
    />
  )
}
