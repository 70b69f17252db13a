import * as stylex from '@stylexjs/stylex'
import { createContext, useContext, type ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { materialTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { hiddenOnNarrowStyle } from './pane-layout.ts'

/** Whether the panes share the surface of the pane around them. */
const IsInPane = createContext(false)

type SplitViewProps = ComponentProps<'div'> & {
  readonly surface?: keyof typeof surfaces
  readonly bare?: boolean
}

/** A side pane and a main pane. */
export function SplitView({ surface, bare, className, ...rest }: SplitViewProps) {
  const { className: own } = stylex.props(
    typography.body,
    styles.view,
    surface && surfaces[surface],
    bare && styles.bare,
  )
  return (
    <IsInPane value={surface === 'pane'}>
      <div {...rest} data-mw-split-view="" className={joinClassNames(own, className)} />
    </IsInPane>
  )
}

type PaneProps = ComponentProps<'div'> & {
  readonly size?: keyof typeof sizes
  readonly hiddenOnNarrow?: boolean
}

export function MwSplitViewPane({ size = 'medium', hiddenOnNarrow, className, ...rest }: PaneProps) {
  const isInPane = useContext(IsInPane)
  const { className: own } = stylex.props(
    isInPane ? styles.rail : [styles.side, sizes[size]],
    hiddenOnNarrow && hiddenOnNarrowStyle,
  )
  return <div {...rest} className={joinClassNames(own, className)} />
}

type MainProps = ComponentProps<'div'> & {
  /** Only where the panes share a surface: elsewhere both stay. */
  readonly hiddenOnNarrow?: boolean
}

export function MwSplitViewMain({ hiddenOnNarrow, className, ...rest }: MainProps) {
  const isInPane = useContext(IsInPane)
  const { className: own } = stylex.props(
    styles.main,
    isInPane ? [styles.content, hiddenOnNarrow && hiddenOnNarrowStyle] : surfaceStyles.card,
  )
  return <div {...rest} className={joinClassNames(own, className)} />
}

const NARROW = '@media (max-width: 48rem)'

const styles = stylex.create({
  view: {
    backgroundColor: materialTokens.surfaceBase,
    borderRadius: 'inherit',
    color: colorTokens.textDefault,
    display: 'flex',
    flexBasis: 0,
    flexDirection: { default: 'row', [NARROW]: 'column' },
    flexGrow: 1,
    flexShrink: 1,
    height: '100%',
    minHeight: 0,
    minWidth: 0,
    padding: spaceTokens.size1_5,
    width: '100%',
  },
  bare: { backgroundColor: 'transparent' },
  side: {
    display: 'flex',
    flexDirection: 'column',
    flexShrink: 0,
    minHeight: 0,
    minWidth: 0,
    overflow: 'auto',
    position: 'relative',
  },
  rail: {
    borderInlineEndColor: colorTokens.borderDefault,
    borderInlineEndStyle: { default: 'solid', [NARROW]: 'none' },
    borderInlineEndWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexBasis: { default: 'auto', [NARROW]: 0 },
    flexDirection: 'column',
    flexGrow: { default: 0, [NARROW]: 1 },
    flexShrink: { default: 0, [NARROW]: 1 },
    maxWidth: { default: dimensionTokens.widthSidebarMaximum, [NARROW]: 'none' },
    minHeight: 0,
    // In the window's corner its title stands beside the buttons that macOS draws there.
    minWidth: { default: `calc(${dimensionTokens.widthSidebar} + var(--window-buttons, 0rem))`, [NARROW]: 0 },
    overflow: 'hidden',
    position: 'relative',
    width: { default: '20%', [NARROW]: '100%' },
  },
  main: {
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 0,
    minWidth: 0,
    overflow: 'auto',
    position: 'relative',
  },
  content: {
    '--window-buttons': { default: null, '@media (width > 48rem)': { default: null, ':not(:first-child)': 'initial' } },
    backgroundColor: colorTokens.backgroundContent,
  },
})

const surfaces = stylex.create({
  pane: { backgroundColor: 'transparent', borderRadius: 0, flexDirection: 'row', overflow: 'hidden', padding: 0 },
  modal: { '--mw-card-outer-radius': cornerTokens.cornerLarge },
  window: { '--mw-card-outer-radius': cornerTokens.cornerWindow },
})

const sizes = stylex.create({
  medium: { width: { default: dimensionTokens.widthSidebar, [NARROW]: 'auto' } },
  compact: { width: { default: dimensionTokens.widthSidebarMinimum, [NARROW]: 'auto' } },
})
