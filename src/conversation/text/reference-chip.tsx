import './reference-chip.css'
import * as stylex from '@stylexjs/stylex'
import { type CSSProperties, useContext } from 'react'
import type { IconName } from '#design/icons/icon.tsx'
import { MwMessageAccentText } from '#design/message/accent-text.tsx'
import { iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MarkIcon } from '#src/places/marks/mark-icon.tsx'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { isReferenceKind, type Reference, referenceKinds } from './reference.ts'
import { ReferenceContext } from './reference-context.ts'

type ReferenceChipProps = {
  readonly reference: Reference
  /** Opens what it names when it is pressed. */
  readonly interactive?: boolean
}

/** Names what a message refers to as it is called now. */
export function ReferenceChip({ reference, interactive = true }: ReferenceChipProps) {
  const { resolve, open } = useContext(ReferenceContext)
  const found = resolve?.(reference)
  const canOpen = interactive && open && !found?.missing && isReferenceKind(reference.kind)
  return (
    <MwMessageAccentText
      dir="auto" // so that the words around it say which way a message runs
      data-slot="reference"
      data-kind={reference.kind}
      missing={found?.missing}
      onClick={canOpen ? () => open(reference) : undefined}
    >
      <ChipIcon kind={reference.kind} member={found?.member} mark={found?.mark} />
      {/* The icon says it to who sees it, and this to whom it is copied. */}
      <span aria-hidden data-sign="">
        {isReferenceKind(reference.kind) && referenceKinds[reference.kind].sigil}
      </span>
      {found?.label ?? reference.label}
    </MwMessageAccentText>
  )
}

/** The browser would copy the letter of a face with the name, so that is drawn by the style sheet. */
function ChipIcon({ member, ...rest }: ReferenceIconProps) {
  const letter = Array.from(member?.initials ?? '')[0] ?? ''
  return (
    <span data-chip-icon="" style={{ '--letter': JSON.stringify(letter) } as CSSProperties}>
      <ReferenceIcon {...rest} member={member && { ...member, initials: '' }} />
    </span>
  )
}

type ReferenceIconProps = {
  readonly kind: string
  readonly member?: AvatarMember
  readonly mark?: PlaceMark
}

/** Stands before a reference's name. */
export function ReferenceIcon({ kind, member, mark }: ReferenceIconProps) {
  if (member && (kind === 'person' || kind === 'bot'))
    return <MemberAvatar member={{ ...member, online: false }} size="extraSmall" />
  const fallback: IconName = isReferenceKind(kind) ? referenceKinds[kind].icon : 'link'
  return <MarkIcon mark={mark} fallback={fallback} {...stylex.props(styles.icon)} />
}

const styles = stylex.create({
  icon: { flexShrink: 0, height: iconSizeTokens.sizeWidthInline, width: iconSizeTokens.sizeWidthInline },
})
