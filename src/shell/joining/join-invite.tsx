import { useState } from 'react'
import { useParams } from '@tanstack/react-router'
import { memberRecords } from '#modules/member/records.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useDepsEffect, useMountEffect } from '#src/lib/use-effects.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { consumePendingInvite, isInvitePending } from '../signing-in/pending-invite.ts'
import { useInvitePreview } from './invite-preview.ts'
import { JoinScreenFrame } from './join-card.tsx'
import { LinkShield } from './link-shield.tsx'
import { ServerInviteCard } from './server-invite-card.tsx'
import { useJoin } from './use-join.ts'

/** Joins the server that an invite link leads to. */
export function JoinInvite() {
  const { code } = useParams({ from: '/invite/$code' })
  return (
    <LinkShield key={code} icon="thread" what="invite">
      <InviteJoin code={code} />
    </LinkShield>
  )
}

function InviteJoin({ code }: { readonly code: string }) {
  const { commands } = useRecords(memberRecords)
  const invite = useInvitePreview(code)
  const { isJoining, join, leave, blocker } = useJoin(invite?.name)
  /** The person signed in to join, and needn't press again. */
  const [isPending, setPending] = useState(() => isInvitePending(code))
  useMountEffect(() => void consumePendingInvite(code))

  const accept = () =>
    void join(acceptRules =>
      settleCommand(commands.acceptInvite({ code, ...(acceptRules && { acceptRules }) }, { direct: true })),
    )
  useDepsEffect([isPending && invite], () => {
    if (!isPending || !invite) return
    setPending(false)
    accept()
  })
  return (
    <JoinScreenFrame>
      <ServerInviteCard
        invite={invite}
        joining={isJoining || (isPending && invite !== null)}
        onJoin={accept}
        onDismiss={leave}
      />
      {blocker}
    </JoinScreenFrame>
  )
}
