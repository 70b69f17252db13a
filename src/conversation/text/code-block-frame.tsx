import type { ComponentProps, ReactNode } from 'react'
import {
  CodeBlock,
  MwCodeBlockActions,
  MwCodeBlockCopyButton,
  MwCodeBlockHeader,
  MwCodeBlockPre,
  MwCodeBlockTitle,
} from '#design/code/code-block.tsx'

type CodeBlockFrameProps = {
  readonly language?: string
  readonly title?: string
  /** Stand before the copy button. */
  readonly actions?: ReactNode
  readonly variant?: ComponentProps<typeof CodeBlock>['variant']
  readonly children: ReactNode
}

/** Code under its title, with a button that copies it. */
export const CodeBlockFrame = ({ language, title, actions, variant, children }: CodeBlockFrameProps) => (
  <CodeBlock variant={variant}>
    <MwCodeBlockHeader>
      <MwCodeBlockTitle>{title ?? language ?? 'text'}</MwCodeBlockTitle>
      <MwCodeBlockActions>
        {actions}
        <MwCodeBlockCopyButton aria-label={`Copy ${language ?? 'plain text'} code`} />
      </MwCodeBlockActions>
    </MwCodeBlockHeader>
    <MwCodeBlockPre>{children}</MwCodeBlockPre>
  </CodeBlock>
)
