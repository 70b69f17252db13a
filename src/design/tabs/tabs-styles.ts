import * as stylex from '@stylexjs/stylex'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { fadeTokens } from './fade.stylex.ts'

const VERTICAL = ':is([data-orientation="vertical"])'
const VERTICAL_RTL = `${VERTICAL}:dir(rtl)`
const ENABLED = ':not([data-disabled], [data-selected])'
const HOVERED = `:is(:hover, [data-preview~="hover"])${ENABLED}`
const STRONG = ':is([data-selected], :hover, [data-preview~="hover"])'

const fromRight = stylex.keyframes({ from: { opacity: 0, translate: spaceTokens.size2 } })
const fromLeft = stylex.keyframes({ from: { opacity: 0, translate: `calc(${spaceTokens.size2} * -1)` } })
const fromBelow = stylex.keyframes({ from: { opacity: 0, translate: `0 ${spaceTokens.size2}` } })
const fromAbove = stylex.keyframes({ from: { opacity: 0, translate: `0 calc(${spaceTokens.size2} * -1)` } })

export const roots = stylex.create({
  tabs: {
    display: 'flex',
    flexDirection: { default: 'column', [VERTICAL]: 'row' },
    gap: spaceTokens.size2,
    minWidth: 0,
  },
  wide: { gap: spaceTokens.size4 },
  flush: { gap: 0 },
  panel: {
    animationDuration: motionTokens.durationStandard,
    animationName: {
      default: 'none',
      ':is([data-activation-direction="right"])': fromRight,
      ':is([data-activation-direction="left"])': fromLeft,
      ':is([data-activation-direction="down"])': fromBelow,
      ':is([data-activation-direction="up"])': fromAbove,
    },
    animationTimingFunction: motionTokens.easingStandard,
    borderRadius: cornerTokens.cornerMedium,
    minWidth: 0,
    paddingBlockStart: { default: 0, [VERTICAL]: spaceTokens.size1_5 },
  },
})

const fadeIn = stylex.keyframes({ to: { [fadeTokens.start]: spaceTokens.size8 } })
const fadeOut = stylex.keyframes({ from: { [fadeTokens.end]: spaceTokens.size8 }, to: { [fadeTokens.end]: '0px' } })
const FADES = `transparent, black ${fadeTokens.start}, black calc(100% - ${fadeTokens.end}), transparent`

export const lists = stylex.create({
  strip: {
    // The edges fade while there is more to scroll to.
    animationFillMode: 'both',
    animationName: `${fadeIn}, ${fadeOut}`,
    // oxlint-disable-next-line @stylexjs/valid-styles -- the rule doesn't know this property yet
    animationRange: `0 ${spaceTokens.size8}, calc(100% - ${spaceTokens.size8}) 100%`,
    animationTimeline: 'scroll(self inline)',
    animationTimingFunction: 'linear',
    boxSizing: 'border-box',
    flexDirection: { default: 'row', [VERTICAL]: 'column' },
    flexShrink: 0,
    maskImage: {
      default: 'none',
      ':is(:dir(ltr)):not([data-mw-fits])': `linear-gradient(to right, ${FADES})`,
      ':is(:dir(rtl)):not([data-mw-fits])': `linear-gradient(to left, ${FADES})`,
    },
    overflowX: 'auto',
    overflowY: 'hidden',
    position: 'relative',
    scrollBehavior: { default: 'smooth', '@container style(--mw-motion-scale: 0)': 'auto' },
    scrollbarWidth: 'none',
  },
  segmented: {
    '::after': { content: '""', flexShrink: 0, width: 0 },
    alignSelf: 'start',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerLarge,
    display: 'inline-flex',
    gap: spaceTokens.size0_5,
    height: { default: dimensionTokens.heightMedium, [VERTICAL]: 'auto' },
    maxWidth: '100%',
    padding: spaceTokens.size0_5,
  },
  small: { height: { default: dimensionTokens.heightSmall, [VERTICAL]: 'auto' } },
  filled: { '::after': { content: 'none' }, alignSelf: 'stretch', display: 'flex', width: '100%' },
  underline: {
    alignSelf: 'stretch',
    // As a background it is as long as what scrolls.
    backgroundAttachment: 'local',
    backgroundImage: {
      default: `linear-gradient(${colorTokens.borderDefault}, ${colorTokens.borderDefault})`,
      [VERTICAL]: 'none',
    },
    backgroundPosition: { default: 'right bottom', ':is(:dir(rtl))': 'left bottom' },
    backgroundRepeat: 'no-repeat',
    backgroundSize: `calc(100% - ${spaceTokens.size1_5}) ${strokeTokens.widthHairline}`,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'none', [VERTICAL]: 'solid' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    display: 'flex',
    gap: { default: spaceTokens.size4, [VERTICAL]: 0 },
    // The labels begin where the content around the strip does.
    marginInlineStart: `calc(${spaceTokens.size1_5} * -1)`,
    maxWidth: `calc(100% + ${spaceTokens.size1_5})`,
    paddingInline: spaceTokens.size1_5,
  },
})

const INNER_CORNER = `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size0_5})`
const LEFT = 'var(--active-tab-left, 0px)'
const TOP = 'var(--active-tab-top, 0px)'
const WIDTH = 'var(--active-tab-width, 0px)'
const HEIGHT = 'var(--active-tab-height, 0px)'

export const indicators = stylex.create({
  indicator: {
    // Seen only with forced colours, which take the background away.
    outlineColor: 'transparent',
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
    outlineStyle: 'solid',
    outlineWidth: strokeTokens.widthOutline,
    left: 0,
    pointerEvents: 'none',
    position: 'absolute',
    top: 0,
    transitionProperty: 'translate, width, height',
    transitionTimingFunction: motionTokens.easingStandard,
    visibility: { default: 'hidden', ':is([data-visible])': 'visible' },
  },
  segmented: {
    backgroundColor: `light-dark(${colorTokens.backgroundRaised}, ${colorTokens.backgroundNeutralTint})`,
    borderRadius: INNER_CORNER,
    height: HEIGHT,
    translate: `${LEFT} ${TOP}`,
    width: WIDTH,
  },
  underline: {
    backgroundColor: colorTokens.backgroundInverse,
    bottom: { default: 0, [VERTICAL]: 'auto' },
    height: { default: strokeTokens.widthOutline, [VERTICAL]: HEIGHT },
    left: { default: 0, [VERTICAL_RTL]: 'auto' },
    right: { default: 'auto', [VERTICAL_RTL]: 0 },
    top: { default: 'auto', [VERTICAL]: 0 },
    translate: { default: `calc(${LEFT} + ${spaceTokens.size1_5})`, [VERTICAL]: `0 ${TOP}` },
    width: { default: `calc(${WIDTH} - 2 * ${spaceTokens.size1_5})`, [VERTICAL]: strokeTokens.widthOutline },
  },
  /** Slides when a person chooses another tab, not when the tabs change their size. */
  afterPress: {
    transitionDuration: {
      default: '0s',
      ':is([data-mw-moving]):not([data-activation-direction="none"])': motionTokens.durationStandard,
    },
  },
  always: {
    transitionDuration: { default: motionTokens.durationStandard, ':is([data-activation-direction="none"])': '0s' },
  },
})

/** The indicator stands before it. */
const FIRST = `:nth-child(2):not(${VERTICAL})`

export const tabStyles = stylex.create({
  tab: {
    alignItems: 'center',
    alignSelf: 'stretch',
    backgroundColor: {
      default: 'transparent',
      [HOVERED]: `light-dark(${colorTokens.backgroundNeutralTint}, ${colorTokens.backgroundNeutralTintFaint})`,
    },
    borderRadius: INNER_CORNER,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, [STRONG]: colorTokens.textDefault },
    cursor: 'default',
    display: 'inline-flex',
    flexShrink: 0,
    gap: spaceTokens.size1_5,
    justifyContent: { default: 'center', [VERTICAL]: 'start' },
    margin: 0,
    minWidth: 0,
    opacity: { default: 1, ':is([data-disabled])': opacityTokens.contentDisabled },
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
    paddingBlock: { default: 0, [VERTICAL]: spaceTokens.size1 },
    paddingInline: spaceTokens.paddingControl,
    // Above the indicator.
    position: 'relative',
    textDecoration: 'none',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, color',
    userSelect: 'none',
    whiteSpace: 'nowrap',
  },
  filled: { flexBasis: 'auto', flexGrow: 1 },
  underline: {
    height: {
      default: `calc(${dimensionTokens.heightLarge} - 3 * ${strokeTokens.widthOutline})`,
      [VERTICAL]: dimensionTokens.heightLarge,
    },
    marginBlockEnd: { default: `calc(2 * ${strokeTokens.widthOutline})`, [VERTICAL]: 0 },
    marginBlockStart: { default: strokeTokens.widthOutline, [VERTICAL]: 0 },
    marginInlineStart: { default: null, [FIRST]: `calc(${spaceTokens.size1_5} * -1)` },
    paddingInline: spaceTokens.size1_5,
  },
})
