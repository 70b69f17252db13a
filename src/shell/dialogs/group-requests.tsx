import { toastFailure, withFailureMessage } from '#src/backend/backend.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { NameDialog } from '#src/forms/name-dialog.tsx'
import { botRecords } from '#modules/bot/records.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import { useDialogActions } from './dialog-actions.ts'
import type { DialogProps } from './dialog-props.ts'
import { AddToGroupDialog } from './places/add-to-group-dialog.tsx'
import { firstSentence } from './places/first-sentence.ts'
import { MessageBotDialog } from './places/message-bot-dialog.tsx'
import { NewRoomDialog, type NewRoom } from './places/new-room-dialog.tsx'
import { leavePlace } from './server-requests.tsx'

const MAX_NAME_CHARS = 100

export function StartRoom({ workspace: { me, navigate, voice }, onClose }: DialogProps<'newRoom'>) {
  const open = ({ id, name, voice: isCall, personId }: NewRoom) => {
    navigate(`/channels/dms/${id}`)
    if (!isCall) return
    const hasOther = personId !== undefined
    const target = { dm: true, pair: hasOther, channelId: id, channelName: `@${name}`, serverName: 'Direct messages' }
    void voice.call(target, { id: personId ?? '', name }, { wait: hasOther, selfId: me.id })
  }
  return <NewRoomDialog onDone={open} onClose={onClose} />
}

export function MessageBot({ workspace: { me, servers, navigate }, onClose }: DialogProps<'messageBot'>) {
  const { client } = useModulesConnection()
  const { data } = useNativeView(botRecords, 'list', { limit: 100 })
  const home = servers.find(({ owner_id }) => owner_id === me.id) ?? servers[0]
  return (
    <MessageBotDialog
      bots={data?.items.map(({ id, name, face, job }) => ({ id, name, face, description: firstSentence(job) }))}
      serverName={home?.name}
      onPick={async botId => {
        const chatId = await withFailureMessage(openBotChat(client, botId), "Couldn't open the chat")
        navigate(`/channels/dms/${chatId}`)
      }}
      onOpenServer={() => navigate(home ? `/channels/${home._id}` : '/')}
      onClose={onClose}
    />
  )
}

export function AddToGroup({ request: { dm }, onClose }: DialogProps<'addToGroup'>) {
  const { addBotToGroup, addToGroup } = useDialogActions()
  return (
    <AddToGroupDialog
      group={dm}
      onPick={({ people, bots }) => {
        onClose()
        for (const botId of bots) void toastFailure(addBotToGroup(dm.id, botId))
        if (people.length > 0) void toastFailure(addToGroup(dm.id, people))
      }}
      onClose={onClose}
    />
  )
}

export function RenameGroup({ request: { dm }, workspace: { me, saveEdit }, onClose }: DialogProps<'renameGroup'>) {
  const { renameGroup } = useDialogActions()
  const { id, user, group } = dm
  const failure = "Couldn't rename the group."
  const before = { name: group?.named ? user.name : '' }
  const others = group?.members.filter(({ id: memberId }) => memberId !== me.id) ?? []
  return (
    <NameDialog
      title="Rename group"
      description="Leave it empty to call it after its people."
      initial={before.name}
      placeholder={others.map(shownName).join(', ')}
      action="Save"
      optional
      maxLength={MAX_NAME_CHARS}
      onSubmit={name => {
        if (!name) return withFailureMessage(renameGroup(id, name, before), failure)
        return saveEdit(id, name, (_, text, isSure) => renameGroup(id, text, isSure ? undefined : before), failure)
      }}
      onClose={onClose}
    />
  )
}

export function LeaveGroup({ request: { dm }, workspace, onClose }: DialogProps<'leaveGroup'>) {
  const { leaveGroup } = useDialogActions()
  const { me, cid, navigate } = workspace
  return (
    <ConfirmDialog
      title={`Leave ${dm.user.name}?`}
      description="You won't see its messages any more, unless someone adds you back."
      action="Leave group"
      onConfirm={async () => {
        await leavePlace(`dm:${dm.id}`, () => leaveGroup(dm.id, me.id))
        if (cid === dm.id) navigate('/channels/dms')
      }}
      onClose={onClose}
    />
  )
}
