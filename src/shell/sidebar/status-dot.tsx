import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import type { Account } from '#modules/account/data.ts'
import { presenceColors } from '#src/people/avatars/presence.ts'

/** The colour that a status shows as. Who is invisible has none: a ring. */
export const StatusDot = ({ status }: { readonly status: Account['status'] }) => (
  <span
    aria-hidden="true"
    {...stylex.props(styles.dot, status === 'invisible' && styles.ring)}
    style={{ backgroundColor: presenceColors[status] }}
  />
)

const styles = stylex.create({
  dot: {
    borderRadius: cornerTokens.cornerFull,
    boxSizing: 'border-box',
    flexShrink: 0,
    forcedColorAdjust: 'none',
    height: '0.625rem',
    width: '0.625rem',
  },
  ring: { borderColor: colorTokens.textMuted, borderStyle: 'solid', borderWidth: strokeTokens.widthOutline },
})
