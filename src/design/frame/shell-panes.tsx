import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { colorTokens, dimensionTokens, motionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { hiddenOnNarrowStyle, paneStyle } from './pane-layout.ts'

type HiddenOnNarrow = { readonly hiddenOnNarrow?: boolean }

/** The panes side by side; one above the other where the window is narrow. */
export const MwShellRow = styled('div', () => stylex.props(styles.row))

/** The card that holds the main pane and what stands beside it. */
export const MwShellCard = styled('div', () =>
  stylex.props(surfaceStyles.card, cornerStyles.smooth, paneStyle, styles.card),
)

export function MwShellMain({ hiddenOnNarrow, className, ...rest }: ComponentProps<'main'> & HiddenOnNarrow) {
  const { className: own } = stylex.props(paneStyle, styles.column, hiddenOnNarrow && styles.columnWhereWide)
  return <main {...rest} data-mw-pane="true" className={joinClassNames(own, className)} />
}

type AsideProps = ComponentProps<'aside'> & HiddenOnNarrow & { readonly size?: 'panel' | 'rail' }

export function MwShellAside({ size = 'panel', hiddenOnNarrow, className, ...rest }: AsideProps) {
  const { className: own } = stylex.props(paneStyle, asides[size], hiddenOnNarrow && hiddenOnNarrowStyle)
  return <aside {...rest} data-mw-pane="true" className={joinClassNames(own, className)} />
}

type BarProps = ComponentProps<'div'> &
  HiddenOnNarrow & {
    /** It stands beside the card for good, and is a little wider. */
    readonly attached?: boolean
  }

/** The column beside the card. */
export function MwShellBar({ hiddenOnNarrow, attached, className, ...rest }: BarProps) {
  const { className: own } = stylex.props(
    styles.bar,
    attached && styles.attached,
    hiddenOnNarrow && hiddenOnNarrowStyle,
  )
  return <div {...rest} className={joinClassNames(own, className)} />
}

const NARROW = '@media (max-width: 48rem)'

const slideIn = stylex.keyframes({ from: { opacity: 0, translate: spaceTokens.size4 } })
const slideInMirrored = stylex.keyframes({ from: { opacity: 0, translate: `calc(${spaceTokens.size4} * -1)` } })

const styles = stylex.create({
  row: {
    display: 'flex',
    flexDirection: { default: 'row', [NARROW]: 'column' },
    gap: 0,
    height: '100%',
    minHeight: 0,
    minWidth: 0,
  },
  card: {
    // The panes would cover a border of the card's own.
    '::after': {
      borderColor: colorTokens.borderDefault,
      borderRadius: 'inherit',
      borderStyle: 'solid',
      borderWidth: strokeTokens.widthHairline,
      content: '""',
      inset: 0,
      pointerEvents: 'none',
      position: 'absolute',
    },
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: { default: 'row', [NARROW]: 'column' },
  },
  column: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: 'column',
    // It takes the focus when nothing else is there to. Of a ring only the side by the next pane would show.
    outline: 'none',
  },
  columnWhereWide: { display: { default: 'flex', ':is([hidden])': 'none', [NARROW]: 'none' } },
  bar: {
    '--mw-pane-gap': { default: spaceTokens.size1_5, [NARROW]: '0px' },
    borderRadius: 0,
    flexShrink: 0,
    maxWidth: { default: dimensionTokens.widthSidebar, [NARROW]: 'none' },
    minHeight: 0,
    minWidth: { default: dimensionTokens.widthSidebarMinimum, [NARROW]: 0 },
    overflow: 'auto',
    width: { default: '17%', [NARROW]: 'auto' },
  },
  attached: {
    maxWidth: { default: dimensionTokens.widthSidebarMaximum, [NARROW]: 'none' },
    minWidth: { default: dimensionTokens.widthSidebar, [NARROW]: 0 },
    width: { default: '20%', [NARROW]: 'auto' },
  },
})

const asides = stylex.create({
  panel: {
    animationDuration: motionTokens.durationStandard,
    animationName: { default: slideIn, ':is(:dir(rtl))': slideInMirrored },
    animationTimingFunction: motionTokens.easingStandard,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'solid', [NARROW]: 'none' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    flexBasis: { default: 'auto', [NARROW]: 0 },
    flexGrow: { default: 0, [NARROW]: 1 },
    flexShrink: { default: 0, [NARROW]: 1 },
    width: {
      default: `clamp(${dimensionTokens.widthSidebarMaximum}, 32%, ${dimensionTokens.widthDrawer})`,
      [NARROW]: '100%',
    },
  },
  rail: {
    flexBasis: 'auto',
    flexGrow: 0,
    flexShrink: 0,
    maxWidth: dimensionTokens.widthSidebarMaximum,
    minWidth: dimensionTokens.widthSidebar,
    width: '20%',
  },
})
