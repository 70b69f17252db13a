import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import type { DraftScene } from './play-draft.ts'

type BotCursorProps = DraftScene['pointer'] & { readonly name: string }

/** The pointer of a bot at work, with its name. */
export const BotCursor = ({ x, y, visible, down, pulseKey, name }: BotCursorProps) => (
  <div
    aria-hidden="true"
    data-slot="bot-cursor"
    {...stylex.props(styles.cursor, visible && styles.visible)}
    style={{ translate: `${x}px ${y}px` }}
  >
    {pulseKey > 0 && <span key={pulseKey} {...stylex.props(styles.ring)} />}
    <svg viewBox="0 0 16 16" {...stylex.props(styles.arrow, down && styles.down)}>
      <path d="M2 1.5 13.5 7 8.4 8.6 6 13.6Z" />
    </svg>
    <span data-slot="bot-cursor-badge" {...stylex.props(typography.caption, styles.badge)}>
      <MwIcon name="bot" size="small" />
      <span {...stylex.props(styles.name)}>{name}</span>
    </span>
  </div>
)

const pulse = stylex.keyframes({ from: { opacity: 0.7, scale: 0.3 }, to: { opacity: 0, scale: 1.6 } })

const styles = stylex.create({
  cursor: {
    insetBlockStart: 0,
    left: 0,
    opacity: 0,
    pointerEvents: 'none',
    position: 'absolute',
    transitionDuration: `${motionTokens.durationStandard}, ${motionTokens.durationFast}`,
    transitionProperty: 'translate, opacity',
    transitionTimingFunction: motionTokens.easingStandard,
    zIndex: 1,
  },
  visible: { opacity: 1 },
  ring: {
    animationDuration: '0.5s',
    animationFillMode: 'forwards',
    animationName: pulse,
    borderColor: colorTokens.backgroundAccent,
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: '2px',
    height: '2rem',
    left: '-1rem',
    position: 'absolute',
    top: '-1rem',
    width: '2rem',
  },
  arrow: {
    display: 'block',
    fill: colorTokens.backgroundAccent,
    height: '1.25rem',
    stroke: colorTokens.backgroundRaised,
    strokeLinejoin: 'round',
    strokeWidth: 1,
    transformOrigin: '0 0',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'scale',
    width: '1.25rem',
  },
  down: { scale: 0.86 },
  badge: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundAccent,
    borderColor: colorTokens.backgroundRaised,
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textOnAccent,
    display: 'flex',
    gap: spaceTokens.size1,
    left: '0.9rem',
    maxWidth: '6rem',
    paddingBlock: spaceTokens.size0_5,
    paddingInline: spaceTokens.size2,
    position: 'absolute',
    top: '0.9rem',
  },
  name: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
