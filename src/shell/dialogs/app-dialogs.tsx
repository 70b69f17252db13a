import { type ComponentType, type ReactNode, useEffect, useRef } from 'react'
import type { DialogRequest, SetDialog } from '#src/navigation/dialog-request.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import { useWorkspace, type WorkspaceState } from '../workspace/workspace-state.ts'
import { AddEmail, Claim, GuestSignIn, Verify } from './account-requests.tsx'
import {
  ChannelAccess,
  ChannelCategory,
  ChannelSlowMode,
  ChannelTopic,
  CreateCategory,
  CreateChannel,
  DeleteChannel,
  RenameChannel,
} from './channel-requests.tsx'
import type { ChannelDialogProps, ChannelKind, DialogKind, DialogProps, ServerDialogProps } from './dialog-props.ts'
import { ForumTags, NewPost } from './forum-requests.tsx'
import { AddToGroup, LeaveGroup, MessageBot, RenameGroup, StartRoom } from './group-requests.tsx'
import { BotComputer, QuickSwitcher } from './late-parts.ts'
import { BanMember, RemoveBot, RemoveEmoji, RemoveMember, ReportMember, ResetCode } from './member-requests.tsx'
import { CreateProject } from './project-requests.tsx'
import { SavedBotSetup, SetupBot } from './setup-requests.tsx'
import { AddServer, DeleteServer, GitHub, Invite, LeaveServer } from './server-requests.tsx'

type AppDialogsProps = {
  readonly dialog: DialogRequest | null
  /** Of a join that the backend refused for now. */
  readonly gate?: ReactNode
}

/** Shows the dialogs that every screen may ask for, one at a time. */
export function AppDialogs({ dialog, gate }: AppDialogsProps) {
  const workspace = useWorkspace()
  return (
    <>
      {gate}
      {workspace && dialog && <RequestedDialog key={keyOf(dialog)} request={dialog} workspace={workspace} />}
      {workspace?.computer && <BotComputer workspace={workspace} computer={workspace.computer} />}
      {workspace?.switching && <QuickSwitcher onClose={() => workspace.setSwitching(false)} />}
    </>
  )
}

/** The same for as long as it is about the same. */
const keyOf = (request: DialogRequest) =>
  JSON.stringify(request, (name, value: unknown) => (name === 'held' || name === 'code' ? undefined : value))

type RequestedDialogProps = { readonly request: DialogRequest; readonly workspace: WorkspaceState }

function RequestedDialog({ request, workspace }: RequestedDialogProps) {
  const { setDialog } = workspace
  /** A dialog that asked for the next one doesn't close that with itself. */
  const isReplaced = useRef(false)
  useEffect(() => void (isReplaced.current = false), [request])
  /** Whoever has closed the dialog is led nowhere by what it gets answered later, nor loses the next one. */
  const isShown = useIsShown()
  const ask: SetDialog = next => {
    if (!isShown()) return
    isReplaced.current = next !== null
    setDialog(next)
  }
  const onClose = () => {
    if (isShown() && !isReplaced.current) setDialog(null)
  }
  const navigate: WorkspaceState['navigate'] = (...to) => {
    if (isShown()) workspace.navigate(...to)
  }
  // Each kind's own component takes it.
  const Dialog = DIALOGS[request.kind] as ComponentType<DialogProps<DialogKind>>
  return <Dialog request={request} workspace={{ ...workspace, setDialog: ask, navigate }} onClose={onClose} />
}

/** Each kind with what it shows. */
const DIALOGS: { readonly [Kind in DialogKind]: ComponentType<DialogProps<Kind>> } = {
  addServer: AddServer,
  deleteServer: inServer(DeleteServer),
  leave: inServer(LeaveServer),
  invite: Invite,
  github: inServer(GitHub),

  createCategory: inServer(CreateCategory),
  createChannel: inServer(CreateChannel),
  createProject: CreateProject,
  renameChannel: onChannel(RenameChannel),
  channelTopic: onChannel(ChannelTopic),
  channelAccess: onChannel(ChannelAccess),
  channelSlowMode: onChannel(ChannelSlowMode),
  channelCategory: onChannel(ChannelCategory),
  deleteChannel: DeleteChannel,
  newPost: inServer(NewPost),
  forumTags: inServer(ForumTags),

  newRoom: StartRoom,
  messageBot: MessageBot,
  addToGroup: AddToGroup,
  renameGroup: RenameGroup,
  leaveGroup: LeaveGroup,

  claim: Claim,
  verify: Verify,
  addEmail: AddEmail,
  guestSignIn: GuestSignIn,

  report: inServer(ReportMember),
  ban: BanMember,
  remove: RemoveMember,
  resetCode: ResetCode,
  removeEmoji: RemoveEmoji,
  removeBot: inServer(RemoveBot),
  setupBot: SetupBot,
  savedSetup: SavedBotSetup,
}

/** Shows nothing where no server is open. */
function inServer<Kind extends DialogKind>(Dialog: ComponentType<ServerDialogProps<Kind>>) {
  return function InServer(props: DialogProps<Kind>) {
    const { server } = props.workspace
    return server && <Dialog {...props} server={server} />
  }
}

/** Shows nothing when the channel isn't in the open server. */
function onChannel<Kind extends ChannelKind>(Dialog: ComponentType<ChannelDialogProps<Kind>>) {
  return inServer<Kind>(function OnChannel(props) {
    const request: DialogRequest = props.request
    const channelId = 'channelId' in request ? request.channelId : undefined
    const channel = props.server.channels.find(({ _id }) => _id === channelId)
    return channel && <Dialog {...props} channel={channel} />
  })
}
