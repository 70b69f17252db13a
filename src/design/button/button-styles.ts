import * as stylex from '@stylexjs/stylex'
import { buttonColorTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import { cardMarker, rowMarker } from '../tokens/markers.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DOWN = ':is(:active, [data-preview~="active"]):not(:disabled, [data-disabled]:not([data-disabled="false"]))'

const CORNER = `var(--mw-inner-radius, ${cornerTokens.cornerFull})`
/** How far the pointer target reaches beyond a side of the button; nothing when the button is large enough. */
const REACH = `min(0px, calc((100% - ${dimensionTokens.heightHitArea}) / 2))`

export const common = stylex.create({
  button: {
    '::before': { content: '""', insetBlock: REACH, insetInline: 0, position: 'absolute' },
    WebkitTapHighlightColor: 'transparent',
    alignItems: 'center',
    backgroundColor: {
      default: buttonColorTokens.backgroundSecondaryRest,
      [HOVERED]: buttonColorTokens.backgroundSecondaryHover,
    },
    borderRadius: CORNER,
    borderStyle: 'none',
    borderWidth: 0,
    boxShadow: { default: 'none', ':is([aria-invalid="true"], [data-invalid])': shadowTokens.outlineInvalid },
    boxSizing: 'border-box',
    color: { default: colorTokens.textDefault, [DISABLED]: colorTokens.textMuted },
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    gap: spaceTokens.size2,
    justifyContent: 'center',
    margin: 0,
    maxWidth: '100%',
    position: 'relative',
    scale: { default: 'none', [DOWN]: 0.98 },
    textDecoration: 'none',
    transitionDuration: {
      default: `${motionTokens.durationFast}, ${motionTokens.durationFast}, ${motionTokens.durationEmphasis}`,
      [DOWN]: motionTokens.durationFast,
    },
    transitionProperty: 'background-color, box-shadow, scale',
    transitionTimingFunction: {
      default: `${motionTokens.easingStandard}, ${motionTokens.easingStandard}, ${motionTokens.easingSpring}`,
      [DOWN]: motionTokens.easingStandard,
    },
    userSelect: 'none',
    whiteSpace: 'nowrap',
    // Above the area that makes a whole card a button.
    zIndex: { default: null, [stylex.when.ancestor(':has([data-slot="card-trigger"])', cardMarker)]: 1 },
  },
  quiet: {
    marginInlineEnd: 'var(--mw-quiet-end, 0px)',
    marginInlineStart: 'var(--mw-quiet-start, 0px)',
    maxWidth: 'calc(100% - var(--mw-quiet-start, 0px) - var(--mw-quiet-end, 0px))',
  },
  /** In a group of buttons: corners only at its ends, and one line between two neighbours. */
  joined: {
    borderEndEndRadius: { default: 0, ':last-child': CORNER },
    borderEndStartRadius: { default: 0, ':first-child': CORNER },
    borderStartEndRadius: { default: 0, ':last-child': CORNER },
    borderStartStartRadius: { default: 0, ':first-child': CORNER },
    marginInlineEnd: 0,
    marginInlineStart: { default: `calc(${strokeTokens.widthHairline} * -1)`, ':first-child': 0 },
    // A neighbour would cover half of what it shows on its border.
    zIndex: { default: null, ':is(:focus-visible, [aria-pressed="true"])': 1 },
  },
})

/** Links in a message's text take presses, whatever the row around them lets through. */
const pressableInRow = () => ({
  pointerEvents: {
    default: null,
    [stylex.when.ancestor(':is(*)', rowMarker)]: 'auto',
    [`${stylex.when.ancestor(':is(*)', rowMarker)}${DISABLED}`]: 'none',
  },
})

const sized = (height: string, padding: string) => ({ height, paddingBlock: 0, paddingInline: padding })
const square = (height: string) => ({
  '::before': { insetInline: REACH },
  flexShrink: 0,
  height,
  padding: 0,
  scale: { default: 'none', [DOWN]: 0.92 },
  width: height,
})

export const sizes = stylex.create({
  medium: sized(dimensionTokens.heightMedium, spaceTokens.size3),
  small: sized(dimensionTokens.heightSmall, spaceTokens.size3),
  large: sized(dimensionTokens.heightLarge, spaceTokens.size4),
  'extra-small': { ...sized(dimensionTokens.heightExtraSmall, spaceTokens.size3), gap: spaceTokens.size1 },
  icon: square(dimensionTokens.heightMedium),
  'icon-small': square(dimensionTokens.heightSmall),
  'icon-extra-small': square(dimensionTokens.heightExtraSmall),
  /** Part of the text around it. */
  inline: {
    borderRadius: cornerTokens.cornerSmall,
    display: 'inline',
    padding: 0,
    ...pressableInRow(),
    scale: 'none',
    textAlign: 'start',
    whiteSpace: 'normal',
  },
})

export const alignments = stylex.create({
  center: {},
  start: { justifyContent: 'start', textAlign: 'start' },
  between: { justifyContent: 'space-between', textAlign: 'start' },
})
