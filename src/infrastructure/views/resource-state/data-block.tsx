import * as stylex from '@stylexjs/stylex'
import { CodeBlock, MwCodeBlockPre } from '#design/code/code-block.tsx'

type DataBlockProps = { readonly data: unknown; readonly 'aria-label'?: string }

/** Data as it is sent, or as it came back. */
export const DataBlock = ({ data, ...rest }: DataBlockProps) => (
  <CodeBlock {...stylex.props(styles.block)}>
    <MwCodeBlockPre {...rest}>{JSON.stringify(data, null, 2)}</MwCodeBlockPre>
  </CodeBlock>
)

const styles = stylex.create({ block: { maxHeight: '24rem' } })
