import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { mwDialogRoom } from '../overlays/dialog-room.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { hairlines } from '../styles/hairlines.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type SidebarProps = ComponentProps<'aside'> & {
  /** As narrow as its icons. */
  readonly collapsed?: boolean
  /** As wide as what it stands in. */
  readonly fluid?: boolean
}

/** A column to find the way by. */
export function MwSidebar({ collapsed, fluid, className, ...rest }: SidebarProps) {
  const { className: own } = stylex.props(
    typography.navigation,
    styles.sidebar,
    fluid && styles.fluid,
    collapsed && styles.collapsed,
  )
  return <aside {...rest} data-collapsed={collapsed ? '' : undefined} className={joinClassNames(own, className)} />
}

export const MwSidebarHeader = styled('div', () =>
  stylex.props(typography.title, cornerStyles.cardTop, hairlines.below, styles.header, mwDialogRoom.headerRoom),
)

type NavProps = ComponentProps<'nav'> & { readonly gap?: keyof typeof gaps }

export function MwSidebarNav({ gap = 4, className, ...rest }: NavProps) {
  const { className: own } = stylex.props(styles.nav, gaps[gap])
  return <nav {...rest} className={joinClassNames(own, className)} />
}

export const MwSidebarGroup = styled('div', () => stylex.props(styles.group))

export const MwSidebarGroupLabel = styled('div', () => stylex.props(typography.navigation, styles.groupLabel))

export const MwSidebarFooter = styled('div', () => stylex.props(styles.footer))

const COVERED = ':has(> [data-slot="sidebar-cover"])'

const styles = stylex.create({
  sidebar: {
    backgroundColor: 'transparent',
    color: colorTokens.textDefault,
    display: 'flex',
    flexDirection: 'column',
    height: '100%',
    maxWidth: '100%',
    minHeight: 0,
    width: dimensionTokens.widthSidebar,
  },
  fluid: { width: '100%' },
  collapsed: { whiteSpace: 'nowrap', width: 'fit-content' },
  header: {
    alignItems: { default: 'center', [COVERED]: 'start' },
    color: { default: null, [COVERED]: colorTokens.textOnTooltip },
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    height: { default: null, [COVERED]: dimensionTokens.heightSidebarCover },
    isolation: { default: null, [COVERED]: 'isolate' },
    marginInlineEnd: { default: 0, [COVERED]: 'var(--mw-pane-gap, 0px)' },
    minHeight: dimensionTokens.heightPaneHeader,
    minWidth: 0,
    overflow: { default: null, [COVERED]: 'hidden' },
    paddingBlockEnd: spaceTokens.size1_5,
    paddingBlockStart: { default: spaceTokens.size1_5, [COVERED]: spaceTokens.size3 },
    paddingInline: spaceTokens.size4,
    position: { default: null, [COVERED]: 'relative' },
  },
  nav: {
    alignContent: 'start',
    display: 'grid',
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    gap: spaceTokens.size4,
    minHeight: 0,
    overflowY: 'auto',
    padding: spaceTokens.size4,
  },
  group: { display: 'grid', gap: spaceTokens.size1, gridTemplateColumns: 'minmax(0, 1fr)' },
  groupLabel: {
    color: colorTokens.textMuted,
    overflow: 'hidden',
    paddingInline: spaceTokens.size2,
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  footer: { padding: spaceTokens.size4 },
})

const gaps = stylex.create({
  0: { gap: 0 },
  2: { gap: spaceTokens.size2 },
  4: { gap: spaceTokens.size4 },
  6: { gap: spaceTokens.size6 },
})
