import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { hairlines } from '../styles/hairlines.ts'
import { styled } from '../styles/styled.tsx'
import { rowMarker } from '../tokens/markers.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  opacityTokens,
  motionTokens,
  spaceTokens,
} from '../tokens/tokens.stylex.ts'

/** For the text of a line that is a button as a whole: links in it can be pressed on their own. */
export const mwMessageLineMarker = rowMarker

/** Keeps what it holds on one line with the word before. */
export const MwMessageTail = ({ className, children, ...rest }: ComponentProps<'span'>) => (
  <span {...rest} className={joinClassNames(tail, className)}>
    <span aria-hidden="true" {...stylex.props(styles.space)}>
      {'\u00A0'}
    </span>
    {children}
  </span>
)

/** Buttons below a line. */
export const MwMessageActionRow = styled('div', () => stylex.props(styles.actionRow))

export const MwMessagePanel = styled('div', () => stylex.props(hairlines.around, styles.panel))

export const MwMessageIconText = ({
  icon,
  className,
  children,
  ...rest
}: ComponentProps<'span'> & { readonly icon: ReactNode }) => (
  <span {...rest} className={joinClassNames(iconText, className)}>
    {icon}
    {children}
  </span>
)

const pulse = stylex.keyframes({ '50%': { opacity: opacityTokens.contentDisabled } })

const styles = stylex.create({
  tail: { whiteSpace: 'nowrap' },
  space: { wordSpacing: spaceTokens.size1 },
  actionRow: { alignItems: 'center', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2 },
  panel: {
    borderRadius: cornerTokens.cornerLarge,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    maxWidth: `min(100%, ${dimensionTokens.widthReadingContent})`,
    padding: spaceTokens.size3,
  },
  iconText: {
    alignItems: 'center',
    display: 'inline-flex',
    flexShrink: 0,
    gap: spaceTokens.size1,
    whiteSpace: 'nowrap',
  },
  // A duration that repeats for ever isn't scaled to nothing for people who want less motion.
  pulsing: {
    animationDuration: motionTokens.durationPulse,
    animationIterationCount: 'infinite',
    animationName: { default: pulse, '@container style(--mw-motion-scale: 0)': 'none' },
    color: colorTokens.textDefault,
  },
})

/** The text of what goes on right now. */
export const pulsingText = styles.pulsing

const { className: tail } = stylex.props(styles.tail)
const { className: iconText } = stylex.props(styles.iconText)
