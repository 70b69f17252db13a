import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { CollapsibleRoot } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { materialTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type ShellProps = Omit<ComponentProps<typeof CollapsibleRoot>, 'open' | 'defaultOpen' | 'onOpenChange' | 'children'> & {
  readonly sidebarOpen?: boolean
  readonly defaultSidebarOpen?: boolean
  readonly onSidebarOpenChange?: ComponentProps<typeof CollapsibleRoot>['onOpenChange']
  readonly fullScreen?: boolean
  /** Fills a frame that stands already. */
  readonly embedded?: boolean
  /** The address of a picture, on which the window floats. */
  readonly wallpaper?: string
  /** Nothing shines through the frame. */
  readonly solid?: boolean
  readonly children?: React.ReactNode
}

/** The frame that a full screen sits in. It knows whether its sidebar is open. */
export function Shell(props: ShellProps) {
  const { sidebarOpen, defaultSidebarOpen = true, onSidebarOpenChange, ...others } = props
  const { fullScreen, embedded, wallpaper, solid, className, children, ...rest } = others
  const { className: own } = stylex.props(
    typography.body,
    styles.shell,
    styles.solidWhereAsked,
    solid && styles.solid,
    fullScreen && styles.fullScreen,
    embedded && styles.embedded,
    wallpaper !== undefined && styles.onWallpaper,
  )
  return (
    <CollapsibleRoot
      {...rest}
      open={sidebarOpen}
      defaultOpen={defaultSidebarOpen}
      onOpenChange={onSidebarOpenChange}
      data-mw-shell=""
      className={mergeClassName(own, className)}
    >
      {wallpaper !== undefined && <img src={wallpaper} alt="" draggable={false} {...stylex.props(styles.wallpaper)} />}
      {children}
    </CollapsibleRoot>
  )
}

const NARROW = '@media (max-width: 48rem)'
const OPAQUE = '@media (prefers-reduced-transparency: reduce), (prefers-contrast: more)'

const styles = stylex.create({
  shell: {
    backgroundColor: colorTokens.backgroundCanvas,
    borderRadius: cornerTokens.cornerWindow,
    height: dimensionTokens.heightShell,
    minWidth: 0,
    overflow: 'hidden',
    position: 'relative',
    width: '100%',
  },
  fullScreen: { borderRadius: 0, height: '100dvh' },
  embedded: { backgroundColor: 'transparent', borderRadius: 0, height: '100%', overflow: 'visible' },
  solid: {
    [materialTokens.surfaceBase]: colorTokens.backgroundContent,
    [materialTokens.surfaceContent]: colorTokens.backgroundContent,
    [materialTokens.filterBase]: 'none',
    [materialTokens.filterContent]: 'none',
  },
  solidWhereAsked: {
    [materialTokens.surfaceBase]: { default: null, [OPAQUE]: colorTokens.backgroundContent },
    [materialTokens.surfaceContent]: { default: null, [OPAQUE]: colorTokens.backgroundContent },
  },
  onWallpaper: {
    paddingBottom: { default: '4dvh', [NARROW]: spaceTokens.size2 },
    paddingLeft: { default: '7.4vw', [NARROW]: spaceTokens.size2 },
    paddingRight: { default: '9.9vw', [NARROW]: spaceTokens.size2 },
    paddingTop: { default: '8.7dvh', [NARROW]: spaceTokens.size2 },
  },
  wallpaper: {
    height: '100%',
    inset: 0,
    objectFit: 'cover',
    pointerEvents: 'none',
    position: 'absolute',
    userSelect: 'none',
    width: '100%',
  },
})
