import * as stylex from '@stylexjs/stylex'
import { MwDiffStat } from '#design/code/diff.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Caption, MutedText } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { GuideFile } from '../record/guide-file.ts'
import type { GuideChapter } from '../record/reading-guide.ts'
import { GuideFileBlock } from './guide-file-block.tsx'
import { GuideParagraph } from './prose.tsx'

type GuideChapterSectionProps = {
  readonly chapter: GuideChapter
  readonly activeFileId: string | undefined
  readonly collapsed: ReadonlySet<string>
  /** The files whose diffs are drawn at once. */
  readonly eager: ReadonlySet<string>
  readonly onToggle: (fileId: string) => void
  readonly onJump: (fileId: string) => void
}

export function GuideChapterSection(props: GuideChapterSectionProps) {
  const { chapter, activeFileId, collapsed, eager, onToggle, onJump } = props
  const { title, indexLabel, paragraphs, files } = chapter
  return (
    <MwStack as="section" gap={3}>
      <MwRow gap={2} align="baseline">
        <MwHeading>{title}</MwHeading>
        <MutedText variant="code">{indexLabel}</MutedText>
      </MwRow>
      {paragraphs.map((segments, index) => (
        <GuideParagraph key={index} segments={segments} onJump={onJump} />
      ))}
      {files.length > 0 && (
        <nav aria-label={`${title} files`}>
          <ul role="list" {...stylex.props(styles.list)}>
            {files.map(file => (
              <li key={file.id}>
                <FileButton file={file} current={file.id === activeFileId} onClick={() => onJump(file.id)} />
              </li>
            ))}
          </ul>
        </nav>
      )}
      {files.map(file => (
        <GuideFileBlock
          key={file.id}
          file={file}
          collapsed={collapsed.has(file.id)}
          eager={eager.has(file.id)}
          onToggle={onToggle}
        />
      ))}
    </MwStack>
  )
}

type FileButtonProps = { readonly file: GuideFile; readonly current: boolean; readonly onClick: () => void }

const FileButton = ({ file, current, onClick }: FileButtonProps) => (
  <ButtonRoot
    aria-current={current || undefined}
    onClick={onClick}
    {...stylex.props(styles.file, current && styles.current, focusStyles.ring)}
  >
    <span {...stylex.props(typography.code, file.isNew && styles.created)}>{file.name}</span>
    {file.directory && <Caption {...stylex.props(styles.directory)}>{file.directory}</Caption>}
    {file.additions + file.deletions > 0 && <MwDiffStat additions={file.additions} deletions={file.deletions} />}
  </ButtonRoot>
)

const styles = stylex.create({
  list: { display: 'flex', flexDirection: 'column', listStyle: 'none', margin: 0, padding: 0 },
  file: {
    alignItems: 'baseline',
    backgroundColor: { default: 'transparent', ':is(:hover)': colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textDefault,
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size2,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    width: '100%',
  },
  current: { backgroundColor: colorTokens.backgroundNeutralTint },
  created: { color: colorTokens.textSuccess },
  directory: { flexGrow: 1, flexShrink: 1 },
})
