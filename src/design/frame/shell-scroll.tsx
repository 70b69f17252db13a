import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode, Ref } from 'react'
import {
  ScrollAreaContent,
  ScrollAreaRoot,
  ScrollAreaScrollbar,
  ScrollAreaThumb,
  ScrollAreaViewport,
} from '#kit/scrolling/scroll-area/scroll-area-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

type ScrollPaneProps = Omit<ComponentProps<typeof ScrollAreaRoot>, 'children'> & {
  readonly viewportRef?: Ref<HTMLDivElement>
  readonly children?: ReactNode
}

/** A pane's content, which scrolls below its header. */
export function MwShellScrollPane({ viewportRef, type = 'hover', className, children, ...others }: ScrollPaneProps) {
  const { 'aria-label': label, 'aria-labelledby': labelledBy, 'aria-describedby': describedBy, ...rest } = others
  const isNamed = Boolean(label ?? labelledBy)
  return (
    <MwShellScrollArea {...rest} type={type} className={mergeClassName(pane, className)}>
      <MwShellScrollViewport
        ref={viewportRef}
        role={isNamed ? 'region' : undefined}
        aria-label={label}
        aria-labelledby={labelledBy}
        aria-describedby={describedBy}
      >
        <ScrollAreaContent {...stylex.props(styles.content)}>{children}</ScrollAreaContent>
      </MwShellScrollViewport>
      <MwShellScrollbar {...stylex.props(styles.aboveFooter)}>
        <MwShellScrollThumb />
      </MwShellScrollbar>
      <MwShellScrollbar orientation="horizontal">
        <MwShellScrollThumb />
      </MwShellScrollbar>
    </MwShellScrollArea>
  )
}

export const MwShellScrollArea = styled(ScrollAreaRoot, () => stylex.props(styles.area))

type ViewportProps = ComponentProps<typeof ScrollAreaViewport> & {
  /** Content that has scrolled out at the top fades there. */
  readonly fade?: boolean
}

export const MwShellScrollViewport = ({ fade = false, className, ...rest }: ViewportProps) => (
  <ScrollAreaViewport {...rest} className={mergeClassName(fade ? fadingViewport : viewport, className)} />
)

export function MwShellScrollbar({ className, ...rest }: ComponentProps<typeof ScrollAreaScrollbar>) {
  const { className: own } = stylex.props(styles.bar, bars[rest.orientation ?? 'vertical'])
  return <ScrollAreaScrollbar {...rest} className={mergeClassName(own, className)} />
}

export const MwShellScrollThumb = styled(ScrollAreaThumb, () => stylex.props(styles.thumb))

const HEADER = 'var(--shell-header-height, 0rem)'
const FOOTER = 'var(--shell-footer-height, 0rem)'
const THICKNESS = 'var(--mw-component-scroll-area-size-width-scrollbar)'
const FADE = spaceTokens.size8
const FOCUSED = ':has(> :focus-visible)'
const FADES = '@supports (animation-timeline: scroll())'

const revealFade = stylex.keyframes({
  from: { maskPosition: `0 calc(${FADE} * -1)` },
  to: { maskPosition: '0 0' },
})

const styles = stylex.create({
  area: {
    borderRadius: 'inherit',
    maxWidth: '100%',
    minWidth: 0,
    outlineColor: colorTokens.outlineFocus,
    outlineOffset: strokeTokens.offsetOutline,
    outlineStyle: { default: 'none', [FOCUSED]: 'solid' },
    outlineWidth: strokeTokens.widthOutline,
    overflow: 'hidden',
    position: 'relative',
  },
  pane: {
    // What stands above it in the flow takes its room first.
    flexBasis: 0,
    flexGrow: 1,
    height: `calc(100% - ${HEADER})`,
    marginBlockStart: HEADER,
    // The last rows fade before they reach what floats over them.
    maskImage: `linear-gradient(to top, transparent, black min(${FOOTER}, ${FADE} + ${spaceTokens.size2}))`,
    minHeight: 0,
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
  },
  viewport: {
    borderRadius: 'inherit',
    height: '100%',
    outline: 'none',
    scrollPaddingBlockEnd: FOOTER,
    scrollPaddingBlockStart: HEADER,
    width: '100%',
  },
  fading: {
    animationDuration: { default: null, [FADES]: 'auto' },
    animationFillMode: { default: null, [FADES]: 'both' },
    animationName: { default: null, [FADES]: revealFade },
    // oxlint-disable-next-line @stylexjs/valid-styles -- the rule doesn't know this property yet
    animationRange: `0 ${FADE}`,
    animationTimeline: { default: null, [FADES]: 'scroll(self)' },
    animationTimingFunction: { default: null, [FADES]: 'linear' },
    maskImage: { default: null, [FADES]: `linear-gradient(to bottom, transparent, black ${FADE})` },
    // Where nothing scrolls, the animation doesn't run.
    maskPosition: { default: null, [FADES]: `0 calc(${FADE} * -1)` },
    maskSize: { default: null, [FADES]: `100% calc(100% + ${FADE})` },
  },
  content: {
    display: 'flex',
    flexDirection: 'column',
    minHeight: '100%',
    minWidth: 0,
    paddingBlockEnd: FOOTER,
  },
  bar: {
    display: 'flex',
    opacity: { default: 0, ':is([data-visible])': 1 },
    padding: strokeTokens.widthHairline,
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  aboveFooter: { marginBlockEnd: FOOTER },
  thumb: {
    backgroundColor: 'var(--mw-component-scroll-area-color-background-thumb)',
    borderRadius: cornerTokens.cornerFull,
    flexGrow: 1,
  },
})

const bars = stylex.create({
  vertical: { flexDirection: 'column', width: THICKNESS },
  horizontal: { height: THICKNESS },
})

const { className: pane } = stylex.props(styles.pane)
const { className: viewport } = stylex.props(styles.viewport)
const { className: fadingViewport } = stylex.props(styles.viewport, styles.fading)
