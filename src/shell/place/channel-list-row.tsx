import * as stylex from '@stylexjs/stylex'
import { MwIcon, type IconName } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MarkIcon } from '#src/places/marks/mark-icon.tsx'
import type { ChannelListProps } from './channel-list.tsx'
import type { ChannelRow } from './channel-row.ts'
import { PlaceRow } from './place-row.tsx'

type RowProps = Pick<ChannelListProps, 'onSelect' | 'onPreload'> & {
  readonly channel: ChannelRow
  readonly isActive: boolean
}

export function ChannelListRow({ channel, isActive, onSelect, onPreload }: RowProps) {
  const { id, href, name, mark, muted, unread, limit, inVoice } = channel
  return (
    <>
      <PlaceRow
        data-channel-row=""
        href={href}
        isActive={isActive}
        unread={unread}
        muted={muted}
        onSelect={() => onSelect(id)}
        onPreload={() => onPreload?.(id)}
      >
        <MarkIcon mark={mark} fallback={iconOf(channel)} />
        <span {...stylex.props(styles.name)}>{name}</span>
        {channel.private && <MwIcon name="lock" size="small" role="img" aria-hidden={undefined} aria-label="Private" />}
        {limit && (
          <SmallBadge aria-label={`${limit.count} of ${limit.max} people`}>{`${limit.count}/${limit.max}`}</SmallBadge>
        )}
        {unread && !isActive && <UnreadDot placement="edge" />}
      </PlaceRow>
      {inVoice}
    </>
  )
}

function iconOf({ type, bot_project }: ChannelRow): IconName {
  if (bot_project) return 'kanban'
  return type === 'text' ? 'hash' : type === 'forum' ? 'thread' : 'speaker'
}

const styles = stylex.create({
  name: { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
