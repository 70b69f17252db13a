import * as stylex from '@stylexjs/stylex'
import { iconSizeTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

/** An item of a list with a label and, at its end, the mark that it is chosen. */
export const choiceStyles = stylex.create({
  row: {
    display: 'grid',
    gridTemplateColumns: `minmax(0, 1fr) ${iconSizeTokens.sizeWidthSmall}`,
    overflowWrap: 'anywhere',
  },
  top: { alignItems: 'start' },
  label: { alignItems: 'center', display: 'flex', flexGrow: 1, gap: spaceTokens.size2, minWidth: 0 },
  indicator: { display: 'flex', gridColumn: 2, justifyContent: 'center' },
  /** Stands on the first line of a long label. */
  firstLine: { alignItems: 'center', height: '1lh' },
})

const AWAY = ':is([data-starting-style], [data-ending-style])'
const LEAVING = ':is([data-ending-style])'

const styles = stylex.create({
  indicator: {
    opacity: { default: 1, [AWAY]: 0 },
    scale: { default: 1, [AWAY]: 0.5 },
    transitionDuration: { default: motionTokens.durationEmphasis, [LEAVING]: motionTokens.durationExit },
    transitionProperty: 'opacity, scale',
    transitionTimingFunction: { default: motionTokens.easingSpring, [LEAVING]: motionTokens.easingExit },
  },
})

/** How a mark springs up when something is chosen. */
export const indicatorStyle = styles.indicator
