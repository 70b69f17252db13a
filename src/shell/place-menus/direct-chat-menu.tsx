import { MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import type { ContinueSource, SetDialog } from '#src/navigation/dialog-request.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { NotificationMenu } from '#src/places/unread/notification-menu.tsx'
import type { NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { ContinueInProject } from './continue-in-project.tsx'
import { continueSource } from './continue-source.ts'
import { toastUndoable } from './toast-undoable.ts'

export type DirectChatMenuProps = {
  readonly dm: ChatNativeDm
  readonly notify: NotifyPrefs
  readonly guest: boolean
  readonly isBlocked: (personId: string) => boolean
  readonly toggleBlock: (personId: string, name: string) => void
  readonly archiveDm: (chatId: string, archived: boolean) => Promise<unknown>
  readonly setDialog: SetDialog
  readonly onOpenChannel: (serverId: string, channelId: string) => void
}

/** The items of a direct chat's menu. */
export function DirectChatMenu(props: DirectChatMenuProps) {
  const { dm, notify, guest, isBlocked, toggleBlock, archiveDm, setDialog, onOpenChannel } = props
  const { id, user, group, bot, archived } = dm
  const startProject = (from: ContinueSource) => setDialog({ kind: 'createProject', from })
  const source = continueSource({ channelId: id, name: shownName(user), dm: group ? 'group' : 'person' })
  const archive = () =>
    toastUndoable(
      next => archiveDm(id, next),
      !archived,
      next => (next ? 'Chat archived' : 'Chat unarchived'),
    )
  return (
    <>
      <NotificationMenu id={id} what="conversation" prefs={notify} room={`dm:${id}`} />
      {!guest && (
        <>
          <MwMenuSeparator />
          <ContinueInProject source={source} onNew={startProject} onOpen={onOpenChannel} />
        </>
      )}
      {bot && (
        <>
          <MwMenuSeparator />
          <MwMenuItem onSelect={() => void archive()}>{archived ? 'Unarchive' : 'Archive'}</MwMenuItem>
        </>
      )}
      {group && (
        <>
          <MwMenuSeparator />
          <MwMenuItem onSelect={() => setDialog({ kind: 'addToGroup', dm })}>Add people</MwMenuItem>
          <MwMenuItem onSelect={() => setDialog({ kind: 'renameGroup', dm })}>Rename group</MwMenuItem>
          <MwMenuItem
            destructive
            data-agent-confirm="Leaves this group chat"
            onSelect={() => setDialog({ kind: 'leaveGroup', dm })}
          >
            Leave group
          </MwMenuItem>
        </>
      )}
      {!bot && !group && !guest && (
        <>
          <MwMenuSeparator />
          <MwMenuItem
            data-agent-confirm={isBlocked(user.id) ? undefined : 'Blocks this person'}
            onSelect={() => toggleBlock(user.id, user.name)}
          >
            {isBlocked(user.id) ? 'Unblock' : 'Block'}
          </MwMenuItem>
        </>
      )}
    </>
  )
}
