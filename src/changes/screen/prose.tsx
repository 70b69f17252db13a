import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import type { GuideSegment } from '../record/file-mentions.ts'

/** Shows what stands between backticks as code. */
export const inlineCode = (text: string): ReactNode[] =>
  text.split(/`([^`]+)`/).map((piece, index) => (index % 2 === 1 ? <Code key={index}>{piece}</Code> : piece))

const Code = ({ children }: { readonly children: string }) => <code className={mwMarkdownClasses.code}>{children}</code>

type GuideParagraphProps = {
  readonly segments: readonly GuideSegment[]
  readonly onJump: (fileId: string) => void
}

export const GuideParagraph = ({ segments, onJump }: GuideParagraphProps) => (
  <p {...stylex.props(typography.prose, styles.paragraph)}>
    {segments.map((segment, index) => {
      if (segment.kind === 'link') {
        return (
          <LinkButton key={index} className={fileLink} onClick={() => onJump(segment.targetFileId)}>
            {segment.label}
          </LinkButton>
        )
      }
      if (segment.kind === 'code') return <Code key={index}>{segment.value}</Code>
      return <span key={index}>{withStrongWords(segment.value)}</span>
    })}
  </p>
)

/** A finding begins with how grave it is, between double asterisks. */
const withStrongWords = (text: string) =>
  text.split(/\*\*([^*]+)\*\*/).map((piece, index) => (index % 2 === 1 ? <strong key={index}>{piece}</strong> : piece))

const styles = stylex.create({
  paragraph: { margin: 0, overflowWrap: 'anywhere' },
  fileLink: { color: colorTokens.textAccent },
})
const { className: fileLink } = stylex.props(typography.code, styles.fileLink)
