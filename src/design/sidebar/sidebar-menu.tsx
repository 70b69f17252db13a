import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

export const MwSidebarMenu = styled('ul', () => stylex.props(styles.menu))

/** A row that leads nowhere. */
export const MwSidebarMenuNote = styled('li', () => stylex.props(styles.note))

type RowProps = {
  /** It leads to what is shown now. */
  readonly isActive?: boolean
  readonly muted?: boolean
}
type LinkProps = ComponentProps<'a'> & RowProps & { readonly unread?: boolean; readonly draft?: boolean }

export function MwSidebarMenuLink({ isActive, unread, draft, muted, className, children, ...rest }: LinkProps) {
  const { className: own } = stylex.props(
    typography[isActive || unread ? 'compactLabel' : 'navigation'],
    rowStyles({ isActive, muted }),
    draft && styles.draft,
  )
  return (
    <a
      {...rest}
      aria-current={isActive ? 'page' : rest['aria-current']}
      data-unread={unread ? '' : undefined}
      data-draft={draft ? '' : undefined}
      className={joinClassNames(own, className)}
    >
      {children}
    </a>
  )
}

export function MwSidebarMenuButton({
  isActive,
  muted,
  type = 'button',
  className,
  ...rest
}: ComponentProps<'button'> & RowProps) {
  const { className: own } = stylex.props(typography.navigation, rowStyles({ isActive, muted }))
  return <button {...rest} type={type} className={joinClassNames(own, className)} />
}

/** A title above a description. */
export const MwSidebarMenuText = styled('span', () => stylex.props(styles.text))

export const MwSidebarMenuDescription = styled('span', () => stylex.props(typography.metadata, styles.description))

type BadgeProps = ComponentProps<'span'> & { readonly variant?: keyof typeof badges }

/** A count at the end of a row. */
export function MwSidebarMenuBadge({ variant = 'accent', className, ...rest }: BadgeProps) {
  const { className: own } = stylex.props(typography.caption, styles.badge, badges[variant])
  return <span {...rest} className={joinClassNames(own, className)} />
}

const rowStyles = ({ isActive, muted }: RowProps) => [
  styles.row,
  focusStyles.ring,
  isActive ? styles.active : muted && styles.muted,
]

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])'
const PRESSED = ':is(:active, [data-preview~="active"])'
const PROMINENT =
  ':is([aria-current], [data-unread], :hover, :active, [data-preview~="hover"], [data-preview~="active"])'

const pop = stylex.keyframes({ from: { opacity: 0, scale: 0 } })

const styles = stylex.create({
  menu: { display: 'grid', gap: spaceTokens.size0_5, listStyle: 'none', margin: 0, minWidth: 0, padding: 0 },
  note: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    minHeight: dimensionTokens.heightLarge,
    overflowWrap: 'anywhere',
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
  },
  row: {
    alignItems: 'center',
    backgroundColor: {
      default: 'transparent',
      [HOVERED]: colorTokens.backgroundPanel,
      [PRESSED]: colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    boxSizing: 'border-box',
    color: { default: colorTokens.textMuted, [PROMINENT]: colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightLarge,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    textDecoration: 'none',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    transitionTimingFunction: motionTokens.easingStandard,
    width: '100%',
  },
  active: { backgroundColor: colorTokens.backgroundNeutralTint, color: colorTokens.textDefault },
  muted: { opacity: opacityTokens.contentDisabled },
  // At its end stands what discards the draft.
  draft: { color: colorTokens.textMuted, paddingInlineEnd: spaceTokens.size8 },
  text: { display: 'grid', flexBasis: 0, flexGrow: 1, flexShrink: 1, gap: spaceTokens.size0_5, minWidth: 0 },
  description: { color: colorTokens.textMuted },
  badge: {
    alignItems: 'center',
    animationDuration: motionTokens.durationStandard,
    animationName: { default: pop, '@media (prefers-reduced-motion: reduce)': 'none' },
    animationTimingFunction: motionTokens.easingStandard,
    borderRadius: cornerTokens.cornerFull,
    display: 'inline-flex',
    flexShrink: 0,
    fontVariantNumeric: 'tabular-nums',
    height: dimensionTokens.heightMark,
    justifyContent: 'center',
    marginInlineStart: 'auto',
    minWidth: dimensionTokens.heightMark,
    paddingInline: spaceTokens.size1_5,
  },
})

const badges = stylex.create({
  accent: { backgroundColor: colorTokens.backgroundAccent, color: colorTokens.textOnAccent },
  neutral: { backgroundColor: colorTokens.backgroundNeutralTint, color: colorTokens.textMuted },
})
