import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { textCutAtStart, visuallyHidden } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** What has changed in some files. */
export const Diff = styled('div', () => stylex.props(styles.diff))

export const MwDiffFile = styled('section', () => stylex.props(styles.file))

export const MwDiffFileHeader = styled('div', () => stylex.props(styles.fileHeader))

/** A path that is too long loses its beginning, so that the name of the file stays in view. */
export const MwDiffFilePath = ({ className, children, ...rest }: ComponentProps<'h3'>) => (
  <h3 {...rest} className={joinClassNames(filePath, className)}>
    <bdi>{children}</bdi>
  </h3>
)

type StatProps = Omit<ComponentProps<'span'>, 'children'> & { readonly additions: number; readonly deletions: number }

/** How many lines came and went. */
export const MwDiffStat = ({ additions, deletions, className, ...rest }: StatProps) => (
  <span {...rest} className={joinClassNames(stat, className)}>
    <span {...stylex.props(signs.added)}>
      +{additions}
      <span className={hidden}> added</span>
    </span>
    <span {...stylex.props(signs.removed)}>
      {MINUS}
      {deletions}
      <span className={hidden}> removed</span>
    </span>
  </span>
)

export const MwDiffHunk = styled('div', () => stylex.props(typography.code, styles.hunk))

type LineProps = ComponentProps<'div'> & {
  readonly kind?: 'added' | 'removed' | 'context'
  /** Usually the number of the line. */
  readonly number?: ReactNode
}

export function MwDiffLine({ kind = 'context', number, className, children, ...rest }: LineProps) {
  const { className: own } = stylex.props(styles.line, kind !== 'context' && lines[kind])
  return (
    <div data-kind={kind} {...rest} className={joinClassNames(own, className)}>
      <span aria-hidden="true" {...stylex.props(styles.unselectable, styles.number)}>
        {number}
      </span>
      <span aria-hidden="true" {...stylex.props(styles.unselectable, signs[kind])}>
        {SIGNS[kind]}
      </span>
      <span {...stylex.props(styles.text)}>
        {kind !== 'context' && <span className={unreadPrefix}>{`${kind}: `}</span>}
        {/* Without a break, an empty line is left out when its neighbours are copied. */}
        {children || <br />}
      </span>
    </div>
  )
}

const MINUS = '\u2212'
const SIGNS = { added: '+', removed: MINUS, context: ' ' }

const styles = stylex.create({
  diff: {
    backgroundColor: colorTokens.backgroundMuted,
    borderRadius: cornerTokens.cornerMedium,
    display: 'flex',
    flexDirection: 'column',
    overflow: 'hidden',
  },
  file: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: { default: 'solid', ':first-child': 'none' },
    borderBlockStartWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexDirection: 'column',
    minWidth: 0,
  },
  fileHeader: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size3,
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.size3,
  },
  filePath: { color: colorTokens.textDefault, flexBasis: 0, flexGrow: 1, margin: 0 },
  stat: {
    display: 'inline-flex',
    flexShrink: 0,
    fontVariantNumeric: 'tabular-nums',
    gap: spaceTokens.size2,
    position: 'relative',
  },
  hunk: {
    direction: 'ltr',
    display: 'grid',
    gridTemplateColumns: 'max-content max-content minmax(0, 1fr)',
    paddingBlockEnd: spaceTokens.size2,
  },
  line: {
    columnGap: spaceTokens.size2,
    display: 'grid',
    gridColumn: '1 / -1',
    gridTemplateColumns: 'subgrid',
    paddingBlock: `calc(${spaceTokens.size0_5} / 2)`,
    paddingInline: spaceTokens.size3,
  },
  number: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums', textAlign: 'end' },
  unselectable: { userSelect: 'none', whiteSpace: 'pre' },
  text: {
    color: colorTokens.textDefault,
    minWidth: 0,
    overflowWrap: 'anywhere',
    position: 'relative',
    whiteSpace: 'pre-wrap',
  },
})

const lines = stylex.create({
  added: { backgroundColor: colorTokens.backgroundAdded },
  removed: { backgroundColor: colorTokens.backgroundRemoved },
})

const signs = stylex.create({
  added: { color: colorTokens.textSuccess },
  removed: { color: colorTokens.textDestructive },
  context: { color: colorTokens.textMuted },
})

const { className: filePath } = stylex.props(typography.code, textCutAtStart, styles.filePath)
const { className: stat } = stylex.props(typography.code, styles.stat)
const { className: hidden } = stylex.props(visuallyHidden)
const { className: unreadPrefix } = stylex.props(visuallyHidden, styles.unselectable)
