import { useRef, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { makeResetCode, toastFailure } from '#src/backend/backend.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { ReportDialog } from '#src/forms/report-dialog.tsx'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { useDialogActions } from './dialog-actions.ts'
import type { DialogProps } from './dialog-props.ts'
import { ResetCodeDialog } from './places/reset-code-dialog.tsx'

export function ReportMember({ request: { member, serverId, serverName }, onClose }: DialogProps<'report'>) {
  const { reportPerson } = useDialogActions()
  return (
    <ReportDialog
      subjectId={member.id}
      subject={member.name}
      serverName={serverName}
      onSend={report => reportPerson(serverId, member.id, report)}
      onClose={onClose}
    />
  )
}

export function BanMember({ request: { member, serverId, serverName }, onClose }: DialogProps<'ban'>) {
  const { ban } = useDialogActions()
  return (
    <ConfirmDialog
      title={`Ban ${member.name}?`}
      description={`They lose access to ${serverName} and can't rejoin with an invite until you unban them. Their bots leave too.`}
      action="Ban"
      reasonPlace={textIn(MINE, `ban:${serverId}:${member.id}`)}
      onConfirm={reason => ban(serverId, member.id, reason.trim())}
      onClose={onClose}
    />
  )
}

export function RemoveMember({ request, workspace: { server }, onClose }: DialogProps<'remove'>) {
  const { removeMember } = useDialogActions()
  const { member, serverId, serverName } = request
  const isPublic = server?._id === serverId && server.visibility === 'public'
  return (
    <ConfirmDialog
      title={`Remove ${member.name}?`}
      description={
        isPublic
          ? `They lose access to ${serverName}, but it's public, so they can join again at once. Ban them to keep them out.`
          : `They lose access to ${serverName} until someone invites them again.`
      }
      action="Remove"
      onConfirm={() => removeMember(serverId, member.id)}
      onClose={onClose}
    />
  )
}

/** Makes the code unless there is one, and shows it. */
export function ResetCode({ request, onClose }: DialogProps<'resetCode'>) {
  const { member, serverId } = request
  const [code, setCode] = useState(request.code)
  const isAsked = useRef(code !== undefined)
  useMountEffect(() => {
    if (isAsked.current) return
    isAsked.current = true // each one ends the one before
    const making = toastFailure(makeCode(serverId, member.id), "Couldn't make a reset code.")
    void making.then(made => (made ? setCode(made) : onClose()))
  })
  return (
    <ResetCodeDialog
      name={member.name}
      code={code}
      onCopy={async text => {
        await navigator.clipboard.writeText(text)
        defaultToaster.success('Copied')
      }}
      onClose={onClose}
    />
  )
}

async function makeCode(serverId: string, memberId: string) {
  try {
    const { code } = await makeResetCode(serverId, memberId)
    return code
  } catch (error) {
    // The session tells a fault of the backend by one word, which says nothing to people.
    const isWord = error instanceof Error && error.message === 'offline'
    throw isWord ? new Error('', { cause: error }) : error
  }
}

export function RemoveEmoji({ request: { serverId, emoji }, onClose }: DialogProps<'removeEmoji'>) {
  const { removeEmoji } = useDialogActions()
  return (
    <ConfirmDialog
      title={`Remove :${emoji.name}:?`}
      description="It's removed for everyone in the server, and its image is deleted. This can't be undone."
      action="Remove"
      onConfirm={() => removeEmoji(serverId, emoji.id)}
      onClose={onClose}
    />
  )
}

export function RemoveBot({ request: { bot }, onClose }: DialogProps<'removeBot'>) {
  const { removeBot } = useDialogActions()
  return (
    <ConfirmDialog
      title={`Remove ${bot.name}?`}
      description="It leaves the server, and its sandbox, files and previews are deleted. This can't be undone."
      action="Remove"
      hold
      onConfirm={() => removeBot(bot.id)}
      onClose={onClose}
    />
  )
}
