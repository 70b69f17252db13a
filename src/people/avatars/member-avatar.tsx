import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { Avatar, MwAvatarFallback, MwAvatarImage } from '#design/avatar/avatar.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { avatarSizeTokens, colorTokens } from '#design/tokens/tokens.stylex.ts'
import type { AvatarMember } from './avatar-member.ts'
import { type AvatarLook, BotAvatar } from './bot-avatar.tsx'

type MemberAvatarProps = AvatarLook & {
  readonly member: AvatarMember
  /** Keeps a bot's face moving. */
  readonly live?: boolean
}

/** The face of a person, a bot or a project's worker. */
export function MemberAvatar({ member, live, size = 'default', className, style }: MemberAvatarProps) {
  const { name, bot, seed = name, mood } = member
  const icon = member.icon ?? workerIcon(member)
  if (icon) {
    const isCall = size === 'call'
    return (
      <Avatar
        size={isCall ? 'large' : size}
        className={joinClassNames(stylex.props(styles.container, isCall && styles.call).className, className)}
        style={style}
      >
        <MwAvatarFallback {...stylex.props(styles.box, styles.icon)}>{icon}</MwAvatarFallback>
      </Avatar>
    )
  }
  if (bot) return <BotAvatar seed={seed} mood={mood} live={live} size={size} className={className} style={style} />
  if (size !== 'call') return <PersonAvatar member={member} size={size} className={className} style={style} />
  return (
    <span className={joinClassNames(callBox, className)} style={style}>
      <PersonAvatar member={member} size="fill" />
    </span>
  )
}

const workerIcon = ({ worker }: AvatarMember) =>
  worker && <MwIcon name={worker === 'coordinator' ? 'kanban' : 'thread'} size="inline" />

type PersonAvatarProps = Omit<AvatarLook, 'size'> & {
  readonly member: AvatarMember
  readonly size: Exclude<AvatarLook['size'], 'call' | undefined> | 'fill'
}

function PersonAvatar({ member, size, className, style }: PersonAvatarProps) {
  const { initials = '', image, tint } = member
  const tinted = tint ? ({ '--tint': tint } as CSSProperties) : undefined
  return (
    <Avatar
      size={size}
      present={presenceOf(member)}
      className={joinClassNames(stylex.props(styles.container).className, className)}
      style={style}
    >
      {image && <MwAvatarImage src={image} alt="" />}
      {/* The name is said beside it. */}
      <MwAvatarFallback aria-hidden className={size === 'extraSmall' ? letterBox : initialsBox} style={tinted}>
        {size === 'extraSmall' ? Array.from(initials)[0] : initials}
      </MwAvatarFallback>
    </Avatar>
  )
}

function presenceOf({ online = false, status }: AvatarMember) {
  if (!online) return false
  if (status === 'idle') return 'idle'
  return status === 'dnd' ? 'busy' : true
}

const styles = stylex.create({
  call: { height: avatarSizeTokens.sizeDiameterDefault, width: avatarSizeTokens.sizeDiameterDefault },
  callBox: { display: 'inline-flex', flexShrink: 0 },
  box: {
    alignItems: 'center',
    borderRadius: 'inherit',
    cornerShape: 'inherit',
    display: 'flex',
    height: '100%',
    justifyContent: 'center',
    width: '100%',
  },
  /** What stands inside is as large as the avatar allows. */
  container: { containerType: 'inline-size' },
  icon: { color: colorTokens.textMuted, fontSize: '50cqw' },
  initials: { backgroundColor: 'var(--tint, transparent)', fontSize: avatarSizeTokens.fontSizeFill, lineHeight: 1 },
  letter: { fontSize: '62cqw' },
})

const { className: initialsBox } = stylex.props(styles.box, styles.initials)
const { className: letterBox } = stylex.props(styles.box, styles.initials, styles.letter)
const { className: callBox } = stylex.props(styles.call, styles.callBox)
