import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { MwTableCell, MwTableRow } from '#design/table/table.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { opsAgo } from '../console/ops-values.ts'

type PressableRowProps = {
  readonly selected: boolean
  readonly onPress: () => void
  readonly children: ReactNode
}

/** A row that can be pressed anywhere. Inside it, a `RowButton` makes it reachable for the keyboard. */
export const PressableRow = ({ selected, onPress, children }: PressableRowProps) => (
  <MwTableRow
    aria-selected={selected || undefined}
    className={stylex.props(styles.row, selected && styles.selected).className}
    onClick={onPress}
  >
    {children}
  </MwTableRow>
)

type RowButtonProps = { readonly expanded?: boolean; readonly children: ReactNode }

/** Its press is that of the row around it. */
export const RowButton = ({ expanded, children }: RowButtonProps) => (
  <button type="button" aria-expanded={expanded} {...stylex.props(focusStyles.ring, styles.button)}>
    {children}
  </button>
)

/** What the row is about. It keeps room for a line of text while the table scrolls. */
export const SubjectCell = ({ children }: { readonly children: ReactNode }) => (
  <MwTableCell className={stylex.props(styles.subject).className}>{children}</MwTableCell>
)

/** Some words, which stay on one line. */
export const ShortCell = (props: ComponentProps<typeof MwTableCell>) => (
  <MwTableCell {...props} className={stylex.props(styles.short).className} />
)

/** How long ago it was, at the end of a row. */
export const AgeCell = ({ time }: { readonly time: string }) => (
  <ShortCell align="end" muted>
    {opsAgo(time)}
  </ShortCell>
)

const styles = stylex.create({
  short: { overflowWrap: 'normal', whiteSpace: 'nowrap' },
  subject: { minWidth: '16rem' },
  row: { cursor: 'pointer' },
  // Other tables show it by themselves.
  selected: { backgroundColor: { default: null, ':is(table[data-flush] *)': colorTokens.backgroundNeutralTint } },
  button: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: 'inherit',
    cursor: 'pointer',
    font: 'inherit',
    margin: 0,
    overflowWrap: 'anywhere',
    padding: 0,
    textAlign: 'start',
  },
})
