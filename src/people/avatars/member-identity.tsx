import * as stylex from '@stylexjs/stylex'
import type { CSSProperties, ReactNode } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { AiBadge } from './ai-badge.tsx'
import type { AvatarMember } from './avatar-member.ts'
import type { AvatarLook } from './bot-avatar.tsx'
import { MemberAvatar } from './member-avatar.tsx'

type Look = { readonly className?: string; readonly style?: CSSProperties }

type MemberNameProps = Look & {
  readonly member: Pick<AvatarMember, 'name' | 'bot'>
  /** Badges. */
  readonly children?: ReactNode
}

/** A name on one line, with what stands behind it. */
export function MemberName({ member: { name, bot }, className, style, children }: MemberNameProps) {
  return (
    <span className={joinClassNames(nameLine, className)} style={style}>
      <span {...stylex.props(styles.oneLine)}>{name}</span>
      {bot && <AiBadge />}
      {children}
    </span>
  )
}

type MemberIdentityProps = Look & {
  readonly member: AvatarMember
  /** Under the name. */
  readonly note?: ReactNode
  readonly badges?: ReactNode
  readonly muted?: boolean
  readonly live?: boolean
  readonly avatarSize?: AvatarLook['size']
  readonly avatarStyle?: CSSProperties
}

/** Whoever a row is about. */
export function MemberIdentity(props: MemberIdentityProps) {
  const { member, note, badges, muted = false, live, avatarSize = 'medium', avatarStyle, className, style } = props
  return (
    <span data-slot="member-identity" className={joinClassNames(identity, className)} style={style}>
      <MemberAvatar
        member={member}
        live={live}
        size={avatarSize}
        style={{ ...(muted && { filter: 'grayscale(1)' }), ...avatarStyle }}
      />
      <span {...stylex.props(styles.texts)}>
        <MemberName
          member={member}
          className={stylex.props(muted && styles.muted, Boolean(badges) && styles.badged).className}
        >
          {badges}
        </MemberName>
        {note !== undefined && note !== null && <Meta className={stylex.props(styles.oneLine).className}>{note}</Meta>}
      </span>
    </span>
  )
}

type MemberSectionHeadingProps = Look & { readonly label: ReactNode; readonly count?: number }

/** Above a group of people or bots. */
export const MemberSectionHeading = ({ label, count, className, style }: MemberSectionHeadingProps) => (
  <Meta as="h3" className={className} style={style}>
    {label}
    {count ? ` — ${count}` : ''}
  </Meta>
)

const styles = stylex.create({
  name: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5, minWidth: 0 },
  oneLine: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  muted: { color: colorTokens.textMuted },
  // Where there is little room, badges make way for the name.
  badged: { flexWrap: 'wrap' },
  identity: { alignItems: 'center', display: 'flex', flexGrow: 1, gap: spaceTokens.size2, minWidth: 0 },
  texts: { display: 'flex', flexDirection: 'column', minWidth: 0 },
})

const { className: nameLine } = stylex.props(typography.itemTitle, styles.name)
const { className: identity } = stylex.props(styles.identity)
