import { useState } from 'react'
import { defaultInviteOptions, type InviteOptions } from '#modules/member/invite-options.ts'
import { failureMessage, withFailureMessage } from '#src/backend/backend.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { awaitPlace } from '#src/host/arrival.ts'
import { deletePlace } from '#src/host/drafts/lost-drafts.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { useJoinBlockers } from '../signing-in/use-join-blockers.tsx'
import { useDialogActions } from './dialog-actions.ts'
import type { DialogProps, ServerDialogProps } from './dialog-props.ts'
import { GitHubConnectionDialog } from './late-parts.ts'
import { CreateOrJoinServerDialog } from './servers/create-or-join-server-dialog.tsx'
import { ServerInviteDialog } from './servers/server-invite-dialog.tsx'

export function AddServer({ request, workspace, onClose }: DialogProps<'addServer'>) {
  const { me, navigate } = workspace
  const { createServer, joinServer } = useDialogActions()
  const { run, element } = useJoinBlockers()
  return (
    <>
      <CreateOrJoinServerDialog
        tab={request.tab}
        defaultName={`${shownName(me)}'s server`}
        onCreate={async name => {
          const creating = withFailureMessage(createServer(name), "Couldn't create the server.")
          awaitPlace(creating)
          const { id } = await creating
          navigate(`/channels/${id}`)
        }}
        onJoin={async code => {
          const joining = run(acceptRules => joinServer(code, acceptRules))
          const joined = await withFailureMessage(joining, "Couldn't join the server.")
          if (!joined) return false
          navigate(`/channels/${joined.serverId}`)
          return true
        }}
        onFind={() => {
          onClose()
          navigate('/servers')
        }}
        onClose={onClose}
      />
      {element}
    </>
  )
}

/** The person takes a place away from themselves. The dialog tells it when that fails. */
export const leavePlace = (place: string, leave: () => Promise<unknown>): Promise<boolean> =>
  deletePlace(place, () => leave().then(() => true))

export function DeleteServer({ request, workspace, onClose }: DialogProps<'deleteServer'>) {
  const { removeServer } = useDialogActions()
  const { serverId, serverName } = request
  return (
    <ConfirmDialog
      title={`Delete ${serverName}?`}
      description="This deletes every channel and message for everyone. Unspent credits people added to the server, its projects or its bots go back to them. Type the server name to confirm."
      action="Delete forever"
      typed={serverName}
      onConfirm={async () => {
        await leavePlace(serverId, () => removeServer(serverId))
        workspace.navigate('/')
      }}
      onClose={onClose}
    />
  )
}

export function LeaveServer({ request, workspace, onClose }: DialogProps<'leave'>) {
  const { leaveServer } = useDialogActions()
  const { serverId, serverName } = request
  return (
    <ConfirmDialog
      title={`Leave ${serverName}?`}
      description="You'll need a new invite to come back."
      action="Leave server"
      onConfirm={async () => {
        await leavePlace(serverId, () => leaveServer(serverId))
        workspace.navigate('/')
      }}
      onClose={onClose}
    />
  )
}

/** Each change of the settings needs a new link. */
export function Invite({ request, workspace, onClose }: DialogProps<'invite'>) {
  const { makeInvite } = useDialogActions()
  const { servers, fromDms } = request
  const [server, setServer] = useState(request.to)
  const [settings, setSettings] = useState<InviteOptions>(request.settings ?? defaultInviteOptions)
  const [made, setMade] = useState<{ readonly code?: string; readonly error?: string }>(request)
  const create = async () => {
    try {
      setMade({ code: await makeInvite(server.id, settings) })
    } catch (error) {
      setMade({ error: failureMessage(error, "Couldn't make an invite link.") })
    }
  }
  return (
    <ServerInviteDialog
      serverName={server.name}
      servers={servers}
      selectedServerId={server.id}
      fromDms={fromDms}
      code={made.code}
      error={made.error}
      settings={settings}
      onServerChange={id => {
        setServer(servers?.find(known => known.id === id) ?? server)
        setMade({})
      }}
      onSettings={next => {
        setSettings(next)
        setMade({})
      }}
      onCreate={create}
      onCopied={() => workspace.welcomeSteps.mark('invite')}
      onClose={onClose}
    />
  )
}

export const GitHub = ({ server, workspace: { me }, onClose }: ServerDialogProps<'github'>) => (
  <GitHubConnectionDialog serverId={server._id} viewerId={me.id} onClose={onClose} />
)
