import * as stylex from '@stylexjs/stylex'
import { SmallBadge } from '#design/indicators/badge.tsx'

/** Stands beside the name of whoever isn't a person. */
export const AiBadge = () => (
  <SmallBadge variant="primary" {...stylex.props(styles.badge)}>
    AI
  </SmallBadge>
)

const styles = stylex.create({ badge: { flexShrink: 0 } })
