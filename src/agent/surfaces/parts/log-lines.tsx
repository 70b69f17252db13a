import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { textOf } from '../bindings.ts'

type Line = Readonly<Record<string, unknown>>

/** The lines of a log that matter, with their time and level. */
export const LogLines = ({ label, lines }: { readonly label: string | undefined; readonly lines: readonly Line[] }) => (
  <Text as="div" variant="code" role="log" aria-label={label} {...stylex.props(styles.view)}>
    {lines.map((line, index) => (
      <LogLine key={index} line={line} />
    ))}
  </Text>
)

function LogLine({ line: { time, level, text, match, omitted } }: { readonly line: Line }) {
  if (omitted !== undefined && text === undefined) {
    return <div {...stylex.props(styles.wide, styles.muted)}>{omittedText(Number(omitted))}</div>
  }
  const known = level === 'warn' || level === 'error' ? level : 'other'
  const isMatch = match === true
  return (
    <div
      data-level={textOf(level)}
      data-match={isMatch ? '' : undefined}
      {...stylex.props(styles.line, isMatch && [styles.match, matches[known]])}
    >
      <span {...stylex.props(styles.muted, styles.time)}>{textOf(time)}</span>
      <span {...stylex.props(levels[known])}>{textOf(level)}</span>
      <span {...stylex.props(styles.text)}>{textOf(text)}</span>
    </div>
  )
}

const omittedText = (count: number) =>
  count === 1 ? '1 line left out' : `${count.toLocaleString('en-US')} lines left out`

const styles = stylex.create({
  view: {
    backgroundColor: colorTokens.backgroundMuted,
    borderRadius: cornerTokens.cornerMedium,
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: 'max-content max-content minmax(0, 1fr)',
    overflow: 'hidden',
    paddingBlock: spaceTokens.size2,
  },
  line: {
    borderInlineStartColor: 'transparent',
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthOutline,
    display: 'grid',
    gridColumn: '1 / -1',
    gridTemplateColumns: 'subgrid',
    paddingBlock: `calc(${spaceTokens.size0_5} / 2)`,
    paddingInline: spaceTokens.size3,
  },
  match: { backgroundColor: colorTokens.backgroundNeutralTint, borderInlineStartColor: colorTokens.borderStrong },
  wide: { gridColumn: '1 / -1', paddingInline: spaceTokens.size3 },
  muted: { color: colorTokens.textMuted },
  time: { fontVariantNumeric: 'tabular-nums' },
  text: { minWidth: 0, overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' },
})

const levels = stylex.create({
  warn: { color: colorTokens.textWarning },
  error: { color: colorTokens.textDestructive },
  other: { color: colorTokens.textMuted },
})

const matches = stylex.create({
  warn: {
    backgroundColor: colorTokens.backgroundWarningSubtle,
    borderInlineStartColor: colorTokens.backgroundWarning,
  },
  error: {
    backgroundColor: colorTokens.backgroundDestructiveSubtle,
    borderInlineStartColor: colorTokens.backgroundDestructive,
  },
  other: {},
})
