import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

type FeedbackRowProps = {
  readonly role?: 'status' | 'alert'
  /** Buttons at the end. */
  readonly actions?: ReactNode
  readonly children: ReactNode
}

/** One line between the toolbar and the graph. */
export const FeedbackRow = ({ role = 'status', actions, children }: FeedbackRowProps) => (
  <div role={role} {...stylex.props(hairlines.below, styles.row, role === 'alert' && styles.alert)}>
    <Text variant="metadata" {...stylex.props(styles.text)}>
      {children}
    </Text>
    {actions}
  </div>
)

const styles = stylex.create({
  row: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size3,
    minHeight: '2.5rem',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size4,
  },
  alert: { backgroundColor: colorTokens.backgroundWarningSubtle },
  text: { alignItems: 'center', display: 'flex', flexGrow: 1, gap: spaceTokens.size2, minWidth: 0 },
})
