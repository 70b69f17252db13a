import * as stylex from '@stylexjs/stylex'
import { memo } from 'react'
import { Button } from '#design/button/button.tsx'
import { Diff, MwDiffFile, MwDiffFileHeader, MwDiffFilePath, MwDiffStat } from '#design/code/diff.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import type { GuideFile } from '../record/guide-file.ts'
import { DiffLines } from './diff-lines.tsx'

type GuideFileBlockProps = {
  readonly file: GuideFile
  readonly collapsed: boolean
  readonly eager: boolean
  readonly onToggle: (fileId: string) => void
}

/** A file with what changed in it. */
export const GuideFileBlock = memo(({ file, collapsed, eager, onToggle }: GuideFileBlockProps) => {
  const { id, path, additions, deletions, hunks } = file
  return (
    <Diff id={id} data-guide-file={id} tabIndex={-1} className={block}>
      <MwDiffFile>
        <MwDiffFileHeader>
          <MwIcon name="file" size="small" />
          <MwDiffFilePath>{path}</MwDiffFilePath>
          {additions + deletions > 0 && <MwDiffStat additions={additions} deletions={deletions} />}
          {hunks.length > 0 && (
            <Button
              variant="ghost"
              size="icon-extra-small"
              aria-label={`${collapsed ? 'Expand' : 'Collapse'} ${path}`}
              aria-expanded={!collapsed}
              onClick={() => onToggle(id)}
            >
              <MwIcon name="chevronDown" size="small" {...stylex.props(styles.chevron, collapsed && styles.turned)} />
            </Button>
          )}
        </MwDiffFileHeader>
        {!collapsed &&
          hunks.map(({ foldLabel, lines }, index) => (
            <div key={index} {...stylex.props(styles.hunk)}>
              {foldLabel && <p {...stylex.props(typography.code, styles.fold)}>{foldLabel}</p>}
              <DiffLines lines={lines} eager={eager} />
            </div>
          ))}
      </MwDiffFile>
    </Diff>
  )
})

const styles = stylex.create({
  block: { flexShrink: 0, scrollMarginBlockStart: 0 },
  chevron: {
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  turned: { rotate: { default: '-90deg', ':is(:dir(rtl))': '90deg' } },
  hunk: { paddingBlockEnd: spaceTokens.size2 },
  fold: {
    backgroundColor: colorTokens.backgroundNeutralTint,
    color: colorTokens.textMuted,
    margin: 0,
    overflowWrap: 'anywhere',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size3,
    whiteSpace: 'pre-wrap',
  },
})
const { className: block } = stylex.props(styles.block, focusStyles.ring)
