import * as stylex from '@stylexjs/stylex'
import { Button, SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { presenceLabels } from '#src/people/avatars/presence.ts'
import { MemberCard, MemberSinceSection } from '#src/people/cards/member-card.tsx'
import { type ChatNativePerson, shownName } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import type { FollowWays } from './follow-ways.ts'

type PersonCardProps = {
  readonly id: string
  /** Nothing for somebody who isn't in the place. */
  readonly person?: ChatNativePerson
  readonly isMe: boolean
  readonly online: boolean
  /** Who they are in the open server. */
  readonly member?: Pick<ChatNativeMember, 'joined' | 'role' | 'roles'>
  readonly inServer: boolean
  readonly owner: boolean
  readonly blocked: boolean
  readonly follow?: FollowWays
  readonly onMessage: () => void
  readonly onToggleBlock: (name: string) => void
}

/** Who somebody is, and what the person can do about them. */
export function PersonCard(props: PersonCardProps) {
  const { id, person, isMe, online, member, inServer, owner, blocked, follow, onMessage, onToggleBlock } = props
  const look = memberLook(person ?? { id, name: 'Someone' }, { online: person !== undefined && online })
  const lines = [
    person && `@${person.name}`,
    look.custom,
    presenceOf(props),
    owner
      ? 'Server owner'
      : member?.role === 'admin'
        ? 'Server admin'
        : member?.roles.includes('moderator') && 'Server moderator',
  ]
  const isFollowed = follow?.target === `user:${id}`
  return (
    <MemberCard
      member={look}
      lines={lines.filter(line => typeof line === 'string')}
      about={inServer && member && <MemberSinceSection at={member.joined} />}
    >
      {person && !isMe && (
        <MwRow>
          {!blocked && (
            <Button size="small" className={wide} onClick={onMessage}>
              Message @{person.name}
            </Button>
          )}
          {!blocked && follow && (online || isFollowed) && (
            <SmallButton
              className={wide}
              onClick={() => (isFollowed ? follow.stop() : follow.start({ kind: 'user', id, name: shownName(person) }))}
            >
              <MwIcon name={isFollowed ? 'eyeOff' : 'eye'} />
              {isFollowed ? 'Stop following' : 'Follow'}
            </SmallButton>
          )}
          <SmallButton className={wide} onClick={() => onToggleBlock(person.name)}>
            {blocked ? 'Unblock' : 'Block'}
          </SmallButton>
        </MwRow>
      )}
    </MemberCard>
  )
}

function presenceOf({ person, online, inServer }: PersonCardProps): string | undefined {
  if (!person) return inServer ? 'Not in this server' : undefined
  return online ? presenceLabels[person.status ?? 'online'] : presenceLabels.offline
}

// Those that don't fit beside the others take a line of their own.
const styles = stylex.create({ wide: { flexGrow: 1 } })
const { className: wide } = stylex.props(styles.wide)
