import * as stylex from '@stylexjs/stylex'
import type { Ref } from 'react'
import { Button } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { LiveMarks } from './voice-member.ts'

type VoiceMemberRowProps = LiveMarks & {
  readonly member: AvatarMember
  readonly serverMuted?: boolean
  readonly serverDeafened?: boolean
  readonly listening?: boolean
  /** Watches the screen that they share. */
  readonly onWatch?: () => void
  /** The ring around the avatar; `--level` on it shows how loud they are. */
  readonly ringRef?: Ref<HTMLElement>
}

export function VoiceMemberRow(props: VoiceMemberRowProps) {
  const { member, serverMuted, serverDeafened, onWatch, ringRef } = props
  const own = ownMark(props)
  return (
    <div {...stylex.props(styles.row)}>
      <span {...stylex.props(styles.face)}>
        <MemberAvatar member={{ ...member, online: false }} size="extraSmall" />
        <span ref={ringRef} aria-hidden="true" {...stylex.props(styles.ring)} />
      </span>
      <Text variant="metadata" {...stylex.props(styles.line)}>
        {member.name}
      </Text>
      {serverDeafened && <Mark icon="headphonesOff" label="Server deafened" byServer />}
      {serverMuted && !serverDeafened && <Mark icon="microphoneOff" label="Server muted" byServer />}
      {onWatch && (
        <Button
          variant="destructive"
          size="extra-small"
          aria-label={`Watch ${member.name}'s stream`}
          title="Watch stream"
          {...stylex.props(styles.live)}
          onClick={onWatch}
        >
          LIVE
        </Button>
      )}
      {(props.camera || own) && (
        <span {...stylex.props(styles.end)}>
          {props.camera && <Mark icon="camera" label="Camera on" />}
          {own && <Mark {...own} />}
        </span>
      )}
    </div>
  )
}

type MarkProps = { readonly icon: IconName; readonly label: string; readonly byServer?: boolean }

const Mark = ({ icon, label, byServer = false }: MarkProps) => (
  <MwIcon
    name={icon}
    size="small"
    role="img"
    aria-hidden={undefined}
    aria-label={label}
    className={byServer ? strong : weak}
  />
)

/** Only the one that says most. */
function ownMark({ deafened, listening, muted }: VoiceMemberRowProps): MarkProps | undefined {
  if (deafened) return { icon: 'headphonesOff', label: 'Deafened' }
  if (listening) return { icon: 'headphones', label: 'Listening' }
  return muted ? { icon: 'microphoneOff', label: 'Muted' } : undefined
}

const CALM = '@media (prefers-reduced-motion: reduce)'

const styles = stylex.create({
  row: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    minWidth: 0,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
  },
  face: { borderRadius: cornerTokens.cornerFull, display: 'flex', flexShrink: 0, position: 'relative' },
  ring: {
    borderRadius: 'inherit',
    inset: 0,
    opacity: 'var(--level, 0)',
    outlineColor: colorTokens.backgroundPresence,
    outlineStyle: 'solid',
    outlineWidth: '1.5px',
    position: 'absolute',
    scale: 'calc(1 + 0.1 * var(--level, 0) * var(--mw-motion-scale, 1))',
    transitionDuration: { default: '90ms', [CALM]: '0s' },
    transitionProperty: 'opacity, scale',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  line: { flexShrink: 1, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  /** Above the area that opens the row's menu. */
  live: { flexShrink: 0, position: 'relative', zIndex: 1 },
  end: { alignItems: 'center', display: 'flex', flexShrink: 0, gap: spaceTokens.size1, marginInlineStart: 'auto' },
  strong: { color: colorTokens.textDestructive, flexShrink: 0 },
  weak: { color: colorTokens.textMuted, flexShrink: 0 },
})
const { className: strong } = stylex.props(styles.strong)
const { className: weak } = stylex.props(styles.weak)
