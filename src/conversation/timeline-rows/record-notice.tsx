import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'

type RecordNoticeProps = {
  /** How far the read of the record is. */
  readonly status: string
}

/** Stands for a row whose record isn't there. */
export const RecordNotice = ({ status }: RecordNoticeProps) => (
  <Meta as="p" {...stylex.props(styles.notice)}>
    {status === 'loading' || status === 'idle' ? 'Loading…' : 'This isn’t available to you.'}
  </Meta>
)

const styles = stylex.create({ notice: { paddingBlock: spaceTokens.size0_5 } })
