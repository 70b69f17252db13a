import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { PresenceItem } from '#design/motion/presence.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'

/**
 * A line at the top of the window that says who leads. Agents and followers don't see it. It lies over the title bar, so
 * it moves the window as well, but for its buttons.
 */
export const Pill = (props: ComponentProps<typeof PresenceItem>) => (
  <PresenceItem
    preset="scaleIn"
    role="status"
    data-window-drag=""
    data-agent-hidden=""
    data-follow-ignore=""
    {...props}
    className={pill}
  />
)

export const Quiet = (props: ComponentProps<'span'>) => <span {...props} {...stylex.props(styles.quiet)} />

const styles = stylex.create({
  pill: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerFull,
    display: 'flex',
    gap: spaceTokens.size2,
    maxWidth: '100%',
    paddingBlock: spaceTokens.size1,
    paddingInlineEnd: spaceTokens.size1,
    paddingInlineStart: spaceTokens.size3,
    pointerEvents: 'auto',
    whiteSpace: 'nowrap',
  },
  quiet: { color: colorTokens.textMuted },
})
const { className: pill } = stylex.props(surfaceStyles.popup, typography.navigation, styles.pill)
