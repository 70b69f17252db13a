import type { DialogRequest } from '#src/navigation/dialog-request.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

export type DialogKind = DialogRequest['kind']

/** What the dialog of a request is given. */
export type DialogProps<Kind extends DialogKind> = {
  readonly request: Extract<DialogRequest, { readonly kind: Kind }>
  readonly workspace: WorkspaceState
  readonly onClose: () => void
}

/** The same for dialogs about the open server. */
export type ServerDialogProps<Kind extends DialogKind> = DialogProps<Kind> & { readonly server: ServerView }

/** The kinds that are about one channel of the open server: the one they name, or the open one. */
export type ChannelKind =
  | 'renameChannel'
  | 'channelTopic'
  | 'channelAccess'
  | 'channelSlowMode'
  | 'channelCategory'
  | 'deleteChannel'
  | 'newPost'
  | 'forumTags'

export type ChannelDialogProps<Kind extends ChannelKind> = ServerDialogProps<Kind> & {
  readonly channel: ChatNativeChannel
}
