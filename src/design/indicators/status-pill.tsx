import * as stylex from '@stylexjs/stylex'
import { Children, type ComponentProps, type ReactElement } from 'react'
import { renderElement } from '#kit/core/react/render-element.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { hairlines } from '../styles/hairlines.ts'
import { dotSizeTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { MwIcon } from '../icons/icon.tsx'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type StatusPillProps = ComponentProps<'span'> & {
  /** What the pill is instead, such as a button that opens a menu. */
  readonly render?: ReactElement
  readonly arrow?: boolean
  readonly floating?: boolean
}

/** A rounded chip that says what state something is in. */
export function StatusPill({ render, arrow, floating, className, children, ...rest }: StatusPillProps) {
  const popup = rest['aria-haspopup']
  const isInteractive = render !== undefined || popup !== undefined
  const opensPopup = popup !== undefined && popup !== false && popup !== 'false'
  const hasChevron = opensPopup || (arrow && isInteractive)
  const { className: own } = stylex.props(
    typography.metadata,
    hairlines.around,
    styles.pill,
    floating && styles.floating,
    isInteractive && [focusStyles.ring, styles.interactive, floating && styles.floatingInteractive],
  )
  const content = (
    <>
      {children}
      {hasChevron && <MwIcon name="chevronDown" size="small" weight="bold" {...stylex.props(styles.muted)} />}
    </>
  )
  return renderElement('span', { ...rest, className: joinClassNames(own, className), children: content }, render, {})
}

type DotProps = ComponentProps<'span'> & { readonly tone?: keyof typeof tones }

/** The pill's mark: a dot, or an icon given as its children. */
export function MwStatusPillDot({ tone = 'neutral', className, children, ...rest }: DotProps) {
  const { className: own } = stylex.props(styles.slot, tones[tone])
  return (
    <span aria-hidden="true" {...rest} data-tone={tone} className={joinClassNames(own, className)}>
      {children ?? <span {...stylex.props(styles.dot)} />}
    </span>
  )
}

/** Its text, which is shown whole while the pointer rests on it. */
export function MwStatusPillText({ className, children, ...rest }: ComponentProps<'span'>) {
  const words = Children.toArray(children).filter(child => typeof child === 'string' || typeof child === 'number')
  return (
    <span title={words.join('') || undefined} {...rest} className={joinClassNames(text, className)}>
      {children}
    </span>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])'
const DOWN = ':is(:active, [data-preview~="active"])'

const styles = stylex.create({
  pill: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerFull,
    boxSizing: 'border-box',
    color: colorTokens.textMuted,
    display: 'inline-flex',
    fontFamily: 'inherit',
    gap: spaceTokens.size1_5,
    justifyContent: 'center',
    maxWidth: '100%',
    minHeight: dimensionTokens.heightSmall,
    minWidth: 0,
    paddingBlock: 0,
    paddingInline: spaceTokens.size2,
    textDecoration: 'none',
  },
  floating: { backgroundColor: colorTokens.backgroundRaised, boxShadow: shadowTokens.elevationSmall },
  interactive: {
    backgroundColor: {
      default: 'transparent',
      [HOVERED]: colorTokens.backgroundNeutralTint,
      [DOWN]: colorTokens.backgroundNeutralTintHover,
    },
    cursor: 'pointer',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  floatingInteractive: {
    backgroundColor: {
      default: colorTokens.backgroundRaised,
      ':is(:hover, :active, [data-preview~="hover"], [data-preview~="active"])': colorTokens.backgroundMuted,
    },
  },
  muted: { color: colorTokens.textMuted },
  slot: { alignItems: 'center', display: 'inline-flex', flexShrink: 0, justifyContent: 'center' },
  dot: {
    backgroundColor: 'currentColor',
    borderRadius: cornerTokens.cornerFull,
    forcedColorAdjust: 'none',
    height: dotSizeTokens.diameterDefault,
    width: dotSizeTokens.diameterDefault,
  },
  text: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})

const tones = stylex.create({
  neutral: { color: colorTokens.textMuted },
  active: { color: colorTokens.textAccent },
  warning: { color: colorTokens.textWarning },
  danger: { color: colorTokens.textDestructive },
})

const { className: text } = stylex.props(styles.text)
