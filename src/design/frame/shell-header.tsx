import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { hairlines } from '../styles/hairlines.ts'
import { layerOrderTokens, materialTokens } from '../tokens/component-tokens.stylex.ts'
import { dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { usePaneHeightVar } from './pane-height.ts'

type HeaderProps = ComponentProps<'header'> & {
  /** Over the pane's content, which leaves room for it, or above it. */
  readonly placement?: keyof typeof placements
}

/** The header of a pane. */
export function MwShellHeader({ placement = 'overlay', ref, className, ...rest }: HeaderProps) {
  const measured = usePaneHeightVar('header', ref, placement === 'overlay')
  const { className: own } = stylex.props(hairlines.below, styles.header, placements[placement])
  return <header {...rest} ref={measured} className={joinClassNames(own, className)} />
}

const styles = stylex.create({
  header: {
    alignContent: 'center',
    display: 'grid',
    flexShrink: 0,
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightPaneHeader,
    paddingBlock: spaceTokens.size1_5,
    paddingInlineEnd: spaceTokens.size4,
    // In the window's corner it begins beside the buttons that macOS draws there.
    paddingInlineStart: `var(--window-buttons, ${spaceTokens.size4})`,
  },
})

const placements = stylex.create({
  overlay: {
    backdropFilter: materialTokens.filterContent,
    backgroundColor: materialTokens.surfaceContent,
    borderStartEndRadius: 'inherit',
    borderStartStartRadius: 'inherit',
    insetBlockStart: 0,
    insetInline: 0,
    position: 'absolute',
    zIndex: layerOrderTokens.chrome,
  },
  flow: {},
})
