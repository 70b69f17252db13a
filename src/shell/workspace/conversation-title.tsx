import { channelRecords } from '#modules/channel/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { ChannelPaneProps } from '#src/channels/pane/channel-pane.tsx'
import { AutosaveField, AutosaveFieldInput } from '#src/forms/autosave-field.tsx'
import { MarkButton } from '#src/places/marks/mark-button.tsx'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { markText } from '#src/places/marks/stored-mark.ts'
import { NotificationMenu } from '#src/places/unread/notification-menu.tsx'
import { useRecords } from '#src/records/records-binding.tsx'
import { GroupChatMenu } from '../place-menus/group-chat-menu.tsx'
import type { OpenChannel } from '../place/place-state.ts'
import type { WorkspaceState } from './workspace-state.ts'

type TitleProps = { readonly channel: OpenChannel; readonly workspace: WorkspaceState }

const MAX_NAME = 100

/** How a conversation is called, and what may be changed about that in its header. */
export function conversationTitle({
  channel,
  workspace,
}: TitleProps): Pick<ChannelPaneProps, 'titleControl' | 'heading'> {
  const { dm, server, admin } = workspace
  if (dm?.group) {
    return {
      titleControl: <GroupMark key={channel._id} {...{ channel, workspace }} />,
      heading: <GroupHeading {...{ channel, workspace }} />,
    }
  }
  if (!server) return {}
  return {
    titleControl: <ChannelMark key={channel._id} {...{ channel, workspace }} />,
    ...(admin && { heading: <ChannelName key={channel._id} {...{ channel, workspace }} /> }),
  }
}

function GroupMark({ workspace }: TitleProps) {
  const { dm, saveEdit } = workspace
  const { setMark } = useRecords(directChatRecords).commands
  if (!dm) return null
  const save = (id: string, mark: PlaceMark | undefined) => settleCommand(setMark({ id, mark: markText(mark) }))
  return (
    <MarkButton
      mark={dm.mark}
      fallback="members"
      label="Change the group's icon and color"
      onChange={mark => saveEdit(dm.id, mark, save, "Couldn't change the icon.")}
    />
  )
}

function ChannelMark({ channel, workspace }: TitleProps) {
  const { manageChannels, saveEdit } = workspace
  const { _id, server_id: serverId, type, mark: shown } = channel
  const { configure } = useRecords(channelRecords).commands
  const save = (id: string, mark: PlaceMark | undefined) =>
    settleCommand(configure({ id, serverId, mark: markText(mark) }))
  return (
    <MarkButton
      mark={shown}
      fallback={type === 'forum' ? 'thread' : 'hash'}
      label="Change the channel's icon and color"
      onChange={manageChannels ? mark => saveEdit(_id, mark, save, "Couldn't change the icon.") : undefined}
    />
  )
}

function GroupHeading({ workspace }: TitleProps) {
  const { dm, setDialog, notify } = workspace
  if (!dm) return null
  return (
    <GroupChatMenu
      name={dm.user.name}
      onAddPeople={() => setDialog({ kind: 'addToGroup', dm })}
      onRename={() => setDialog({ kind: 'renameGroup', dm })}
      notifyItems={<NotificationMenu id={dm.id} what="conversation" prefs={notify} room={`dm:${dm.id}`} />}
      onLeave={() => setDialog({ kind: 'leaveGroup', dm })}
    />
  )
}

function ChannelName({ channel, workspace }: TitleProps) {
  const { _id: id, server_id: serverId, name } = channel
  const { rename } = useRecords(channelRecords).commands
  const save = (next: string) =>
    workspace.saveEdit(
      id,
      next,
      (_, text, isSure) =>
        settleCommand(rename({ id, serverId, name: text }, { replaces: isSure ? undefined : channel })),
      "Couldn't rename the channel.",
    )
  return (
    <AutosaveField value={name} required onSave={save}>
      <AutosaveFieldInput variant="plain" aria-label="Channel name" maxLength={MAX_NAME} />
    </AutosaveField>
  )
}
