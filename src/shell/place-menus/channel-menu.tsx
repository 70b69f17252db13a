import type { ReactNode } from 'react'
import { MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import type { ContinueSource, SetDialog } from '#src/navigation/dialog-request.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { NotificationMenu } from '#src/places/unread/notification-menu.tsx'
import type { NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import { ContinueInProject } from './continue-in-project.tsx'
import { continueSource } from './continue-source.ts'
import { useArchiveProject } from './use-archive-project.ts'

export type ChannelMenuProps = {
  readonly channel: ChatNativeChannel
  readonly server: { readonly _id: string; readonly name: string }
  readonly notify: NotifyPrefs
  readonly guest: boolean
  /** May manage the server. */
  readonly admin: boolean
  readonly manageChannels: boolean
  readonly createProjects: boolean
  readonly setDialog: SetDialog
  readonly onOpenChannel: (serverId: string, channelId: string) => void
  readonly askToDeleteProject: (serverId: string, channelId: string, name: string) => void
}

/** The items of a channel's menu. */
export function ChannelMenu(props: ChannelMenuProps) {
  const { channel, server, notify, guest, admin, createProjects, setDialog } = props
  const { _id: channelId, type, name, bot_project: isProject = false, private: isPrivate } = channel
  const startProject = (from: ContinueSource) => setDialog({ kind: 'createProject', from })
  const source = { serverId: server._id, serverName: server.name, channelId, name, isPrivate }
  return (
    <>
      <NotificationMenu id={channelId} what="channel" parent={server._id} prefs={notify} />
      <Group>
        {type === 'text' && !isProject && !guest && (
          <ContinueInProject
            source={continueSource(source)}
            onNew={createProjects ? startProject : undefined}
            onOpen={props.onOpenChannel}
          />
        )}
      </Group>
      <Group>{isProject && !guest && <ArchiveProject {...props} />}</Group>
      <Group>
        {isProject && admin && createProjects && (
          <MwMenuItem
            destructive
            data-agent-confirm="Deletes this project with its chat, threads, tickets, memory, files and code. This can't be undone."
            onSelect={() => props.askToDeleteProject(server._id, channelId, name)}
          >
            Delete project
          </MwMenuItem>
        )}
      </Group>
      <Group>{((admin && !isProject) || props.manageChannels) && <ManageItems {...props} />}</Group>
    </>
  )
}

/** Stands apart from what is above it. */
const Group = ({ children }: { readonly children: ReactNode }) =>
  children ? (
    <>
      <MwMenuSeparator />
      {children}
    </>
  ) : null

function ArchiveProject({ channel, server }: ChannelMenuProps) {
  const archive = useArchiveProject(server._id)
  const isArchived = channel.bot_archived ?? false
  return (
    <MwMenuItem onSelect={() => archive(channel._id, !isArchived)}>
      {isArchived ? 'Bring project back' : 'Archive project'}
    </MwMenuItem>
  )
}

function ManageItems({ channel, server, admin, manageChannels, setDialog }: ChannelMenuProps) {
  const { _id: channelId, type, name, topic, slow_seconds: slowMode, bot_project: isProject } = channel
  const isVoice = type === 'voice'
  const ask =
    (kind: 'renameChannel' | 'channelTopic' | 'channelSlowMode' | 'channelCategory' | 'channelAccess') => () =>
      setDialog({ kind, channelId })
  return (
    <>
      {admin && !isProject && <MwMenuItem onSelect={ask('renameChannel')}>Rename channel</MwMenuItem>}
      {manageChannels && type === 'text' && (
        <MwMenuItem onSelect={ask('channelTopic')}>{topic ? 'Edit topic' : 'Add a topic'}</MwMenuItem>
      )}
      {manageChannels && !isVoice && (
        <MwMenuItem onSelect={ask('channelSlowMode')}>{slowMode ? 'Change slow mode' : 'Slow mode'}</MwMenuItem>
      )}
      {manageChannels && <MwMenuItem onSelect={ask('channelCategory')}>Move to category</MwMenuItem>}
      {manageChannels && <MwMenuItem onSelect={ask('channelAccess')}>Who can see this</MwMenuItem>}
      {admin && !isProject && (
        <MwMenuItem
          destructive
          data-agent-confirm={isVoice ? 'Deletes this voice channel' : 'Deletes this channel and its messages'}
          onSelect={() =>
            setDialog({ kind: 'deleteChannel', serverId: server._id, channelId, name, project: false, voice: isVoice })
          }
        >
          Delete channel
        </MwMenuItem>
      )}
    </>
  )
}
