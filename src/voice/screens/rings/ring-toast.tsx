import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'

type RingToast = {
  readonly id: string
  /** Who calls. */
  readonly from: AvatarMember
  readonly onAnswer: () => void
  readonly onDecline: () => void
}

/** Says that somebody calls; a toast that is there already is brought up to date. */
export function showRingToast({ id, from, onAnswer, onDecline }: RingToast): void {
  defaultToaster({
    id,
    title: from.name,
    description: 'Incoming call',
    duration: Infinity,
    data: { media: <MemberAvatar member={from} />, actionVariant: 'success' },
    action: { label: 'Answer', onAction: onAnswer },
    cancel: { label: 'Decline', onCancel: onDecline },
  })
}
