import * as stylex from '@stylexjs/stylex'
import { Badge } from '#design/indicators/badge.tsx'

/** Stands beside the name of whoever isn't a person. */
export const AiBadge = () => (
  <Badge variant="primary" size="small" {...stylex.props(styles.badge)}>
    AI
  </Badge>
)

const styles = stylex.create({ badge: { flexShrink: 0 } })
