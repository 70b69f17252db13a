import * as stylex from '@stylexjs/stylex'
import { memo, type ReactNode } from 'react'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwCommandGroupLabel, MwCommandOption } from '#design/menus/command.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import { matchRanges, splitMatches } from '#kit/behaviours/match-text.ts'
import { CommandGroup } from '#kit/collections/command/command-parts.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MarkIcon } from '../marks/mark-icon.tsx'
import type { PlaceMark } from '../marks/place-mark.ts'
import { rankEntries, wordsOf } from './switcher-score.ts'

export type FinderEntry = {
  /** Tells it apart from all others. */
  readonly value: string
  /** The name, then further words that find it. */
  readonly keywords: readonly string[]
  /** Before and after the name. */
  readonly icon?: ReactNode
  readonly end?: ReactNode
  readonly unread?: boolean
  readonly onChoose: () => void
  /** Somebody may choose it soon. */
  readonly onNear?: () => void
}
export type FinderSection = { readonly heading: string; readonly entries: readonly FinderEntry[] }

/** Typing finds the others. */
const MAX_SHOWN = 100

/** What of the sections fits the query. */
export const findIn = (sections: readonly FinderSection[], query: string): readonly FinderSection[] =>
  sections.map(({ heading, entries }) => ({ heading, entries: rankEntries(entries, query).slice(0, MAX_SHOWN) }))

type FinderSectionsProps = { readonly sections: readonly FinderSection[]; readonly query: string }

export const FinderSections = ({ sections, query }: FinderSectionsProps) =>
  sections.map(
    ({ heading, entries }) =>
      entries.length > 0 && (
        <CommandGroup key={heading}>
          <MwCommandGroupLabel>{heading}</MwCommandGroupLabel>
          {entries.map(entry => (
            <Entry key={entry.value} entry={entry} words={wordsOf(query)} />
          ))}
        </CommandGroup>
      ),
  )

const Entry = memo(({ entry, words }: { readonly entry: FinderEntry; readonly words: string }) => {
  const { value, keywords, icon, end, unread, onChoose, onNear } = entry
  const [name = ''] = keywords
  return (
    <MwCommandOption value={value} label={name} onSelect={onChoose} onPointerEnter={onNear} onFocus={onNear}>
      {icon}
      <span {...stylex.props(styles.name, unread && styles.unread)}>
        {splitMatches(name, matchRanges(name, words, 'fuzzy')).map(({ text, match }, index) =>
          match ? <mark key={index}>{text}</mark> : text,
        )}
      </span>
      {end}
      {unread && <UnreadDot />}
    </MwCommandOption>
  )
})

/** Of a person, a group or a server. */
export const memberEntry = (sign: string, id: string, member: AvatarMember) => ({
  value: `${sign} ${member.name} ${id}`,
  keywords: [member.name],
  icon: <MemberAvatar member={member} size="small" />,
})

type FoundChannel = {
  readonly id: string
  readonly name: string
  /** The server's name. */
  readonly server: string
  readonly forum?: boolean
  readonly project?: boolean
  readonly mark?: PlaceMark
}

function iconOf(sign: '#' | '!', { forum, project }: FoundChannel) {
  if (project) return 'kanban'
  if (forum) return 'thread'
  return sign === '!' ? 'speaker' : 'hash'
}

export const channelEntry = (sign: '#' | '!', channel: FoundChannel) => ({
  value: `${sign} ${channel.name} ${channel.server} ${channel.id}`,
  keywords: [channel.name, channel.server],
  icon: <MarkIcon mark={channel.mark} fallback={iconOf(sign, channel)} />,
  end: <MutedText {...stylex.props(styles.server)}>{channel.server}</MutedText>,
})

const styles = stylex.create({
  name: { flexShrink: 0, maxWidth: '70%', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  unread: { fontWeight: 'var(--mw-semantic-font-weight-header)' },
  server: {
    flexGrow: 1,
    minWidth: 0,
    overflow: 'hidden',
    paddingInlineStart: spaceTokens.size1,
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
})
