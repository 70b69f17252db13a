import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Time } from '#design/type/time.tsx'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { useClock } from '#src/lib/time/clock.ts'
import { formatRelativeTime } from '#src/lib/time/format-time.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { ForumPost } from './forum-post.ts'

/** Later rows come in together with this one. */
const LAST_STEP = 8

type RowProps = {
  readonly post: ForumPost
  readonly active: boolean
  readonly index: number
  readonly onOpen: () => void
}

export function ForumPostRow({ post, active, index, onOpen }: RowProps) {
  const { title, tags, author, snippet, replies, at, unread, archived } = post
  const age = useClock(() => formatRelativeTime(at))
  return (
    <ButtonRoot
      aria-current={active ? 'true' : undefined}
      onClick={onOpen}
      {...stylex.props(
        focusStyles.ring,
        styles.row,
        archived && styles.archived,
        active && styles.active,
        entrances.nudge,
        afterSteps(Math.min(index, LAST_STEP)),
      )}
    >
      <span {...stylex.props(typography.title, styles.line)}>
        {title}
        {unread && <UnreadDot />}
      </span>
      {tags.length > 0 && (
        <span {...stylex.props(styles.line)}>
          {tags.map(tag => (
            <Badge key={tag} size="small">
              {tag}
            </Badge>
          ))}
        </span>
      )}
      <span {...stylex.props(typography.body, styles.snippet)}>{`${author.name}: ${snippet}`}</span>
      <span {...stylex.props(typography.metadata, styles.line, styles.facts)}>
        <MemberAvatar member={{ ...author, online: false }} size="extraSmall" />
        <MwIcon name="message" size="small" />
        {replies}
        <span>·</span>
        <Time dateTime={new Date(at).toISOString()}>{age}</Time>
        {archived && <span>· Archived</span>}
      </span>
    </ButtonRoot>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  row: {
    backgroundColor: { default: colorTokens.backgroundRaised, [HOVERED]: colorTokens.backgroundNeutralTint },
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    cursor: 'pointer',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    margin: 0,
    minWidth: 0,
    paddingBlock: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, border-color',
    width: '100%',
  },
  archived: { color: colorTokens.textMuted },
  active: { borderColor: colorTokens.borderAccent },
  line: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size1_5,
    minWidth: 0,
    overflowWrap: 'anywhere',
  },
  snippet: {
    maxWidth: '100%',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  facts: { color: colorTokens.textMuted },
})
