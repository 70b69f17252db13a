import * as stylex from '@stylexjs/stylex'
import { fadeTokens } from '../tabs/fade.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

export const blocks = stylex.create({
  default: {
    // Corners of the controls inside follow those of the block.
    '--mw-inner-radius': `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size1_5} - ${strokeTokens.widthHairline})`,
    backgroundColor: colorTokens.backgroundMuted,
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    overflow: 'hidden',
  },
  bare: { '--mw-inner-radius': 'initial', flexBasis: 0, flexGrow: 1, maxWidth: 'none', minHeight: 0 },
})

const scrolledIn = stylex.keyframes({ to: { [fadeTokens.start]: spaceTokens.size3 } })
const scrolledOut = stylex.keyframes({ from: { [fadeTokens.end]: spaceTokens.size3 }, to: { [fadeTokens.end]: '0px' } })
const SHADOW = `${colorTokens.borderDefault}, transparent`

export const parts = stylex.create({
  block: { boxSizing: 'border-box', display: 'flex', flexDirection: 'column', minWidth: 0, width: '100%' },
  header: {
    alignItems: 'center',
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
    boxSizing: 'content-box',
    color: colorTokens.textMuted,
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    justifyContent: 'space-between',
    minHeight: dimensionTokens.heightMedium,
    paddingInlineEnd: spaceTokens.size1_5,
    paddingInlineStart: spaceTokens.size3,
  },
  title: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  actions: { alignItems: 'center', display: 'flex', flexShrink: 0, gap: spaceTokens.size1 },
  pre: {
    direction: 'ltr',
    // A shadow at each edge beyond which there is more to read.
    animationFillMode: 'both',
    animationName: `${scrolledIn}, ${scrolledOut}`,
    // oxlint-disable-next-line @stylexjs/valid-styles -- the rule doesn't know this property yet
    animationRange: `0 ${spaceTokens.size3}, calc(100% - ${spaceTokens.size3}) 100%`,
    animationTimeline: 'scroll(self inline)',
    animationTimingFunction: 'linear',
    backgroundImage: {
      default: `linear-gradient(to right, ${SHADOW}), linear-gradient(to left, ${SHADOW})`,
      ':is(:dir(rtl))': `linear-gradient(to left, ${SHADOW}), linear-gradient(to right, ${SHADOW})`,
    },
    backgroundPosition: { default: 'left, right', ':is(:dir(rtl))': 'right, left' },
    backgroundRepeat: 'no-repeat',
    backgroundSize: `${fadeTokens.start} 100%, ${fadeTokens.end} 100%`,
    flexBasis: 'auto',
    flexGrow: 1,
    flexShrink: 1,
    margin: 0,
    minHeight: 0,
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
    overflow: 'auto',
    padding: spaceTokens.size3,
  },
})
