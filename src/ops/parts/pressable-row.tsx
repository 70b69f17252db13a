import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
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

/** How long ago it was, at the end of a row. */
export const AgeCell = ({ time }: { readonly time: string }) => (
  <MwTableCell align="end" muted className={stylex.props(styles.age).className}>
    {opsAgo(time)}
  </MwTableCell>
)

const styles = stylex.create({
  age: { whiteSpace: 'nowrap' },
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
