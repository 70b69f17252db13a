import * as stylex from '@stylexjs/stylex'
import { cardButton } from '#design/card/card-button-styles.ts'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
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
        cardButton.card,
        styles.row,
        archived && styles.archived,
        active && cardButton.current,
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
            <SmallBadge key={tag}>{tag}</SmallBadge>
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

const styles = stylex.create({
  row: { paddingInline: spaceTokens.size4 },
  archived: { color: colorTokens.textMuted },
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
