import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'

type CrtFrameProps = { readonly working: boolean; readonly children: ReactNode }

/** An old monitor. Its picture opens from a line, and its light glows while the bot works. */
export const CrtFrame = ({ working, children }: CrtFrameProps) => (
  <div {...stylex.props(hairlines.around, styles.case)}>
    <div {...stylex.props(styles.bezel)}>
      <div {...stylex.props(styles.screen)}>{children}</div>
      <span aria-hidden="true" {...stylex.props(styles.glare)} />
    </div>
    <div aria-hidden="true" {...stylex.props(styles.chin)}>
      <span {...stylex.props(styles.light, working && styles.on)} />
    </div>
  </div>
)

const switchOn = stylex.keyframes({
  '0%': { filter: 'brightness(3)', scale: '0.6 0.004' },
  '45%': { filter: 'brightness(2)', scale: '1 0.01' },
  '100%': { filter: 'brightness(1)', scale: '1 1' },
})

const styles = stylex.create({
  case: {
    backgroundColor: colorTokens.backgroundMuted,
    borderRadius: cornerTokens.cornerExtraLarge,
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    margin: spaceTokens.size4,
    marginBlockStart: spaceTokens.size1,
    minHeight: 0,
    padding: spaceTokens.size3,
    paddingBlockEnd: 0,
  },
  bezel: {
    backgroundColor: '#17181b',
    borderRadius: cornerTokens.cornerLarge,
    display: 'flex',
    flexGrow: 1,
    minHeight: 0,
    padding: spaceTokens.size2,
    position: 'relative',
  },
  screen: {
    animationDuration: '0.45s',
    animationName: {
      default: switchOn,
      ':is(.reduce-motion *)': 'none',
      '@media (prefers-reduced-motion: reduce)': 'none',
    },
    animationTimingFunction: motionTokens.easingStandard,
    backgroundColor: colorTokens.backgroundRaised,
    borderRadius: cornerTokens.cornerMedium,
    color: colorTokens.textDefault,
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    overflow: 'hidden',
  },
  glare: {
    backgroundImage: 'linear-gradient(160deg, rgb(255 255 255 / 7%), transparent 30%)',
    borderRadius: cornerTokens.cornerMedium,
    inset: spaceTokens.size2,
    pointerEvents: 'none',
    position: 'absolute',
  },
  chin: {
    alignItems: 'center',
    display: 'flex',
    height: '1.5rem',
    justifyContent: 'end',
    paddingInline: spaceTokens.size2,
  },
  light: {
    backgroundColor: colorTokens.borderStrong,
    borderRadius: cornerTokens.cornerFull,
    height: '0.375rem',
    width: '0.375rem',
  },
  on: {
    backgroundColor: colorTokens.backgroundPresence,
    boxShadow: `0 0 0.5rem ${colorTokens.backgroundPresence}`,
  },
})
