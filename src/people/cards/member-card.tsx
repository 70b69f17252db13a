import * as stylex from '@stylexjs/stylex'
import type { CSSProperties, ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { formatShortDateYear } from '#src/lib/time/format-time.ts'
import type { AvatarMember } from '../avatars/avatar-member.ts'
import { MemberAvatar } from '../avatars/member-avatar.tsx'
import { MemberName } from '../avatars/member-identity.tsx'

type MemberCardProps = {
  readonly member: AvatarMember
  /** Under the name. */
  readonly lines?: readonly string[]
  /** Sections with more. */
  readonly about?: ReactNode
  /** In place of the large avatar. */
  readonly avatar?: ReactNode
  /** What can be done with them. */
  readonly children?: ReactNode
}

/** The profile of a person or a bot. */
export function MemberCard({ member, lines = [], about, avatar, children }: MemberCardProps) {
  const color = member.bot ? colorTokens.backgroundAccent : member.tint
  return (
    <div {...stylex.props(styles.card)}>
      <div {...stylex.props(styles.header)} style={color ? ({ '--tint': color } as CSSProperties) : undefined}>
        <span {...stylex.props(styles.avatar)}>{avatar ?? <MemberAvatar member={member} size="large" live />}</span>
      </div>
      <MwStack gap={3} {...stylex.props(styles.content)}>
        <MwStack gap={1}>
          <MemberName member={member} className={name} />
          {lines.map((line, index) => (
            <Meta key={index}>{line}</Meta>
          ))}
        </MwStack>
        {about && <MwStack gap={3}>{about}</MwStack>}
        {children && <div {...stylex.props(styles.actions)}>{children}</div>}
      </MwStack>
    </div>
  )
}

type LabelledSectionProps = { readonly label: string; readonly children: ReactNode; readonly className?: string }

export const LabelledSection = ({ label, children, className }: LabelledSectionProps) => (
  <MwStack as="section" gap={1} aria-label={label} className={className}>
    <Meta as="h3">{label}</Meta>
    {children}
  </MwStack>
)

export const MemberSinceSection = ({ at }: { readonly at: number }) => (
  <LabelledSection label="Member since">
    <Text>{formatShortDateYear(at)}</Text>
  </LabelledSection>
)

const HALF_AVATAR = '2rem'

const styles = stylex.create({
  card: { maxWidth: '100%', width: dimensionTokens.widthPopover },
  header: {
    backgroundColor: `var(--tint, ${colorTokens.backgroundNeutralTint})`,
    borderRadius: 'inherit',
    borderEndEndRadius: 0,
    borderEndStartRadius: 0,
    height: '4.5rem',
    marginBlockEnd: HALF_AVATAR,
    position: 'relative',
  },
  avatar: {
    backgroundColor: colorTokens.backgroundRaised,
    borderRadius: '50%',
    display: 'flex',
    insetBlockEnd: `calc(${HALF_AVATAR} * -1 - ${spaceTokens.size1})`,
    insetInlineStart: spaceTokens.size3,
    padding: spaceTokens.size1,
    position: 'absolute',
  },
  content: { padding: spaceTokens.size4 },
  actions: { display: 'grid', gap: spaceTokens.size2, gridAutoColumns: '1fr', gridAutoFlow: 'column' },
})

const { className: name } = stylex.props(typography.title)
