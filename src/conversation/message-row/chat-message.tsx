import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useState } from 'react'
import {
  Message,
  MwMessageAside,
  MwMessageAuthor,
  MwMessageBody,
  MwMessageHeader,
  MwMessageTime,
} from '#design/message/message.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { styled } from '#design/styles/styled.tsx'
import { rowMarker } from '#design/tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, motionTokens, opacityTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { typography } from '#design/type/typography.ts'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { formatClockTime, formatClockTimeBare, formatDateTime } from '#src/lib/time/format-time.ts'
import { AiBadge } from '#src/people/avatars/ai-badge.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { NearContext } from './row-contexts.ts'

type FrameProps = {
  /** In epoch milliseconds. */
  readonly time?: number
  /** It has just been written: it rises in. */
  readonly live?: boolean
  readonly highlighted?: boolean | 'fading'
  readonly children?: ReactNode
}

type ChatMessageProps = FrameProps & {
  readonly author: AvatarMember
  /** Stands behind the time. */
  readonly meta?: ReactNode
  /** It isn't stored yet. */
  readonly pending?: boolean
  /** Opens from the author's picture and name. */
  readonly card?: ReactNode
}

/** What somebody said, with their picture, their name and the time. */
export function ChatMessage(props: ChatMessageProps) {
  const { author, time, meta, pending = false, live, highlighted, card, children } = props
  const avatar = <MemberAvatar member={author} />
  const name = <SpokenName author={author} />
  const frame = (picture: ReactNode, nameTag: ReactNode) => (
    <Message arriving={live} highlighted={highlighted} className={stylex.props(pending && styles.pending).className}>
      <MwMessageAside>{picture}</MwMessageAside>
      <MwMessageBody>
        <MwMessageHeader>
          {nameTag}
          {author.bot && <AiBadge />}
          {time !== undefined && <ClockTime at={time}>{formatClockTime(time)}</ClockTime>}
          {meta}
        </MwMessageHeader>
        <div {...stylex.props(styles.body)}>{children}</div>
      </MwMessageBody>
    </Message>
  )
  if (!card) return frame(avatar, <span {...stylex.props(typography.label, styles.name)}>{name}</span>)
  const known = author.spoken ?? author.name
  return (
    <PopoverRoot>
      {frame(
        <PopoverTrigger {...stylex.props(styles.avatarButton, focusStyles.ring)}>
          <span aria-hidden="true">{avatar}</span>
          <span {...stylex.props(visuallyHidden)}>{known}'s profile</span>
        </PopoverTrigger>,
        <PopoverTrigger render={<MwMessageAuthor />}>{name}</PopoverTrigger>,
      )}
      <MwPopoverContent flush side="right" align="start" aria-label={`${known}’s profile`}>
        {card}
      </MwPopoverContent>
    </PopoverRoot>
  )
}

/** What the same author added soon after. */
export const ChatMessageContinuation = ({ time, live, highlighted, children }: FrameProps) => (
  <Message
    continuation
    arriving={live}
    highlighted={highlighted}
    className={stylex.props(styles.continuation).className}
  >
    {time !== undefined && <ClockTime at={time}>{formatClockTimeBare(time)}</ClockTime>}
    <MwMessageBody>
      <div {...stylex.props(styles.body)}>{children}</div>
    </MwMessageBody>
  </Message>
)

type RowProps = ComponentProps<'div'> & {
  /** It takes long to send. */
  readonly sending?: boolean
  readonly arrived?: boolean
}

export function ChatMessageRow({ sending = false, arrived = false, className, children, ...rest }: RowProps) {
  const [isNear, setNear] = useState(false)
  const { className: own } = stylex.props(rowMarker, styles.row, sending && styles.pending, arrived && entrances.rise)
  return (
    <div
      {...rest}
      onPointerEnter={({ currentTarget }) => {
        setNear(true)
        // React hears of no leaving when what was below the pointer is gone. A finger lifts off what it goes on to use.
        const leave = ({ pointerType }: PointerEvent) => setNear(pointerType === 'touch')
        currentTarget.addEventListener('pointerleave', leave, { once: true })
      }}
      data-slot="chat-message-row"
      className={joinClassNames(own, className)}
    >
      <NearContext value={isNear}>{children}</NearContext>
    </div>
  )
}

/** Says more about the message, beside the time. */
export const MessageMeta = styled('span', () => stylex.props(typography.metadata, styles.meta))

type ClockTimeProps = { readonly at: number; readonly children: string }

const ClockTime = ({ at, children }: ClockTimeProps) => (
  <MwMessageTime dateTime={new Date(at).toISOString()} full={formatDateTime(at)}>
    {children}
  </MwMessageTime>
)

const SpokenName = ({ author: { name, spoken } }: { readonly author: AvatarMember }) =>
  spoken === undefined || spoken === name ? (
    name
  ) : (
    <>
      <span aria-hidden="true">{name}</span>
      <span {...stylex.props(visuallyHidden)}>{spoken}</span>
    </>
  )

const styles = stylex.create({
  pending: { opacity: opacityTokens.contentFaded },
  row: {
    // Shows to which message the actions at its end belong.
    '::after': {
      backgroundColor: colorTokens.backgroundNeutralTintFaint,
      borderRadius: cornerTokens.cornerMedium,
      content: '""',
      insetBlock: 0,
      insetInline: spaceTokens.size2,
      opacity: { default: 0, ':is(:hover)': 1 },
      pointerEvents: 'none',
      position: 'absolute',
      zIndex: -1,
    },
    outlineStyle: 'none', // the message in it draws the ring
    paddingBlock: spaceTokens.size0_5,
    position: 'relative',
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'opacity',
  },
  /** The rows keep their distance. */
  continuation: { marginBlockStart: 0 },
  name: { color: colorTokens.textDefault, minWidth: 0, overflowWrap: 'anywhere', position: 'relative' },
  avatarButton: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'block',
    margin: 0,
    padding: 0,
    position: 'relative',
  },
  body: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    minWidth: 0,
    overflowWrap: 'anywhere',
    whiteSpace: 'pre-wrap',
  },
  meta: { color: colorTokens.textMuted, whiteSpace: 'nowrap' },
})
