import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useContext } from 'react'
import { AvatarFallback, AvatarImage, AvatarRoot } from '#kit/controls/avatar/avatar-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { styled } from '../styles/styled.tsx'
import { dotSizeTokens } from '../tokens/component-tokens.stylex.ts'
import {
  avatarSizeTokens,
  colorTokens,
  cornerTokens,
  identityColorTokens,
  spaceTokens,
} from '../tokens/tokens.stylex.ts'
import { visuallyHidden } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { AvatarContext } from './avatar-context.ts'
import type { IdentityTint } from './identity.ts'

type AvatarProps = ComponentProps<typeof AvatarRoot> & {
  /** "graphic": the picture brings its own background. */
  readonly variant?: 'default' | 'graphic'
  readonly size?: keyof typeof sizes
  readonly shape?: 'circle' | 'tile'
  readonly tone?: IdentityTint
  /** Whether the person is there; true means online. */
  readonly present?: boolean | 'idle' | 'busy'
  /** Moves an `MwAvatarGlyph` inside. */
  readonly working?: boolean
}

/** The picture of somebody or something, or what stands in for it. */
export function Avatar(props: AvatarProps) {
  const { variant, size = 'default', shape, tone, present = false, working = false, className, ...rest } = props
  const { children, ...root } = rest
  const presence = present && (present === 'idle' || present === 'busy' ? present : 'online')
  const { className: own } = stylex.props(
    typography[TEXT[size]],
    sizes[size],
    styles.avatar,
    size === 'fill' && styles.filling,
    shape === 'tile' && cornerStyles.tile,
    tone && tones[tone],
    variant === 'graphic' && styles.graphic,
    presence && styles.present,
    presence && presences[presence],
  )
  const label = presence && <span className={hidden}>{LABELS[presence]}</span>
  return (
    <AvatarContext value={{ isWorking: working, isFilling: size === 'fill' }}>
      <AvatarRoot {...root} data-size={size} className={mergeClassName(own, className)}>
        {typeof children === 'function' ? (
          state => (
            <>
              {children(state)}
              {label}
            </>
          )
        ) : (
          <>
            {children}
            {label}
          </>
        )}
      </AvatarRoot>
    </AvatarContext>
  )
}

export const MwAvatarImage = styled(AvatarImage, () => stylex.props(styles.image), {
  fetchPriority: 'high', // else it waits for the open streams
})

export function MwAvatarFallback({ className, ...rest }: ComponentProps<typeof AvatarFallback>) {
  const { isFilling } = useContext(AvatarContext)
  return <AvatarFallback {...rest} className={mergeClassName(isFilling ? filling : undefined, className)} />
}

/** Avatars in a row, small unless they say otherwise. */
export const MwAvatarGroup = styled('div', () => stylex.props(styles.group), { role: 'group' })

/** How many more there are. */
export const MwAvatarGroupCount = styled('span', () => stylex.props(typography.caption, styles.count))

const LABELS = { online: 'Online', idle: 'Idle', busy: 'Do not disturb' } as const

const TEXT = {
  default: 'label',
  extraSmall: 'caption',
  small: 'caption',
  medium: 'label',
  large: 'pageTitle',
  fill: 'label',
} as const

const sizes = stylex.create({
  /** As large as the surroundings want it. */
  default: { fontSize: '0.75rem' },
  extraSmall: {
    [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterExtraSmall,
    [dotSizeTokens.diameterDefault]: spaceTokens.size1,
  },
  small: {
    [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterSmall,
    [dotSizeTokens.diameterDefault]: spaceTokens.size1_5,
  },
  medium: { [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterMedium },
  large: {
    [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterLarge,
    [dotSizeTokens.diameterDefault]: spaceTokens.size3,
  },
  fill: {},
})

const styles = stylex.create({
  avatar: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerFull,
    color: colorTokens.textDefault,
    display: 'inline-flex',
    // The avatar of a muted direct chat.
    filter: { default: null, ':is([data-muted-dm] *)': 'grayscale(1)' },
    flexShrink: 0,
    height: avatarSizeTokens.sizeDiameterDefault,
    justifyContent: 'center',
    position: 'relative',
    userSelect: 'none',
    verticalAlign: 'middle',
    width: avatarSizeTokens.sizeDiameterDefault,
  },
  filling: { containerType: 'inline-size', height: '100%', width: '100%' },
  graphic: { backgroundColor: 'transparent' },
  present: {
    '::after': {
      borderRadius: cornerTokens.cornerFull,
      bottom: 0,
      content: '""',
      forcedColorAdjust: 'none',
      height: dotSizeTokens.diameterDefault,
      position: 'absolute',
      right: 0,
      width: dotSizeTokens.diameterDefault,
    },
  },
  image: { borderRadius: 'inherit', cornerShape: 'inherit', height: '100%', objectFit: 'cover', width: '100%' },
  fillingText: { fontSize: avatarSizeTokens.fontSizeFill },
  group: {
    [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterSmall,
    alignItems: 'center',
    display: 'inline-flex',
    gap: spaceTokens.size1,
    minWidth: 0,
  },
  count: { color: colorTokens.textMuted, paddingInlineStart: spaceTokens.size1 },
})

const presences = stylex.create({
  online: { '::after': { backgroundColor: colorTokens.backgroundPresenceVivid } },
  idle: { '::after': { backgroundColor: colorTokens.backgroundWarning } },
  busy: { '::after': { backgroundColor: colorTokens.backgroundDestructive } },
})

const tones = stylex.create({
  orange: {
    backgroundColor: identityColorTokens.colorBackgroundOrangeTint,
    color: identityColorTokens.colorTextOrange,
  },
  amber: { backgroundColor: identityColorTokens.colorBackgroundAmberTint, color: identityColorTokens.colorTextAmber },
  green: { backgroundColor: identityColorTokens.colorBackgroundGreenTint, color: identityColorTokens.colorTextGreen },
  teal: { backgroundColor: identityColorTokens.colorBackgroundTealTint, color: identityColorTokens.colorTextTeal },
  cyan: { backgroundColor: identityColorTokens.colorBackgroundCyanTint, color: identityColorTokens.colorTextCyan },
  blue: { backgroundColor: identityColorTokens.colorBackgroundBlueTint, color: identityColorTokens.colorTextBlue },
  indigo: {
    backgroundColor: identityColorTokens.colorBackgroundIndigoTint,
    color: identityColorTokens.colorTextIndigo,
  },
  violet: {
    backgroundColor: identityColorTokens.colorBackgroundVioletTint,
    color: identityColorTokens.colorTextViolet,
  },
  pink: { backgroundColor: identityColorTokens.colorBackgroundPinkTint, color: identityColorTokens.colorTextPink },
})

const { className: hidden } = stylex.props(visuallyHidden)
const { className: filling } = stylex.props(styles.fillingText)
