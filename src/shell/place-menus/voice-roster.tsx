import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'

type VoiceRosterProps = { readonly people: readonly (AvatarMember & { readonly id: string })[] }

/** Who is in a voice channel, below its row. */
export const VoiceRoster = ({ people }: VoiceRosterProps) => (
  <ul aria-label="In this channel" {...stylex.props(styles.list)}>
    {people.map(member => (
      <li key={member.id} {...stylex.props(styles.person)}>
        <MemberAvatar member={member} size="extraSmall" />
        <Text variant="metadata" muted className={nameLine}>
          {member.name}
        </Text>
      </li>
    ))}
  </ul>
)

const styles = stylex.create({
  list: {
    display: 'grid',
    gap: spaceTokens.size1,
    listStyle: 'none',
    margin: 0,
    paddingBlock: spaceTokens.size1,
    paddingInlineStart: spaceTokens.size8,
  },
  person: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2, minWidth: 0 },
  name: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: nameLine } = stylex.props(styles.name)
