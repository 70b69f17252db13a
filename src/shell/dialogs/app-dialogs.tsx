import { type ComponentType, type ReactNode, useEffect, useRef } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { isDeletedHere } from '#src/host/drafts/lost-drafts.ts'
import type { DialogRequest, SetDialog } from '#src/navigation/dialog-request.ts'
import { useFirst, useGone, useIsShown } from '#src/lib/use-effects.ts'
import { channelGone } from '../place/place-steps.ts'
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
import { BotComputer } from './late-parts.ts'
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
  /** An answer that comes after the person has closed the dialog opens nothing, and closes no other dialog. */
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
  const { servers, dms, sid } = workspace
  useGone('serverId' in request ? servers.find(({ _id }) => _id === request.serverId) : undefined, ({ _id, name }) => {
    tellGone(_id, sid, `You're no longer in ${name}`)
    onClose()
  })
  useGone('dm' in request ? dms?.find(({ id }) => id === request.dm.id) : undefined, onClose)
  // Each kind's own component takes it.
  const Dialog = DIALOGS[request.kind] as ComponentType<DialogProps<DialogKind>>
  return <Dialog request={request} workspace={{ ...workspace, setDialog: ask, navigate }} onClose={onClose} />
}

/** Says why a question ends. The open place does so itself, and whoever deleted or left one knows. */
function tellGone(id: string, openId: string | undefined, news: string) {
  if (id !== openId && !isDeletedHere(id)) defaultToaster(news)
}

/** Each kind with what it shows. */
const DIALOGS: { readonly [Kind in DialogKind]: ComponentType<DialogProps<Kind>> } = {
  addServer: AddServer,
  deleteServer: DeleteServer,
  leave: LeaveServer,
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
  deleteChannel: onChannel(DeleteChannel),
  newPost: onChannel(NewPost),
  forumTags: onChannel(ForumTags),

  newRoom: StartRoom,
  messageBot: MessageBot,
  addToGroup: AddToGroup,
  renameGroup: RenameGroup,
  leaveGroup: LeaveGroup,

  claim: Claim,
  verify: Verify,
  addEmail: AddEmail,
  guestSignIn: GuestSignIn,

  report: ReportMember,
  ban: BanMember,
  remove: RemoveMember,
  resetCode: ResetCode,
  removeEmoji: RemoveEmoji,
  removeBot: RemoveBot,
  setupBot: SetupBot,
  savedSetup: SavedBotSetup,
}

/** Of the server that was open when it was asked for. Followers get the request before they have the server. */
function inServer<Kind extends DialogKind>(Dialog: ComponentType<ServerDialogProps<Kind>>) {
  return function InServer(props: DialogProps<Kind>) {
    const { server } = props.workspace
    const id = useFirst(server?._id)
    const asked = server?._id === id ? server : undefined
    useGone(asked, props.onClose)
    return asked && <Dialog {...props} server={asked} />
  }
}

function onChannel<Kind extends ChannelKind>(Dialog: ComponentType<ChannelDialogProps<Kind>>) {
  return inServer<Kind>(function OnChannel(props) {
    const { server, workspace, onClose } = props
    const request: DialogRequest = props.request
    const id = useFirst('channelId' in request ? request.channelId : workspace.channel?._id)
    const channel = server.channels.find(({ _id }) => _id === id)
    useGone(channel, ({ _id, name }) => {
      tellGone(_id, workspace.cid, channelGone(name))
      onClose()
    })
    return channel && <Dialog {...props} channel={channel} />
  })
}
