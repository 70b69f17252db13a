import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

type RecordNoticeProps = {
  /** How far the read of the record is. */
  readonly status: string
}

/** Stands for a row whose record isn't there. */
export const RecordNotice = ({ status }: RecordNoticeProps) => (
  <Text as="p" variant="metadata" muted {...stylex.props(styles.notice)}>
    {status === 'loading' || status === 'idle' ? 'Loading…' : 'This isn’t available to you.'}
  </Text>
)

const styles = stylex.create({ notice: { paddingBlock: spaceTokens.size0_5 } })
