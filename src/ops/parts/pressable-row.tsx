import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { MwTableRow } from '#design/table/table.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'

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

const styles = stylex.create({
  row: { cursor: 'pointer' },
  selected: { backgroundColor: colorTokens.backgroundNeutralTint },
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
