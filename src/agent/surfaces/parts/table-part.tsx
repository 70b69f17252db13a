import * as stylex from '@stylexjs/stylex'
import { isRecord } from '#core/json-schema.ts'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { QuietButton } from '#design/button/button.tsx'
import {
  MwShellScrollArea,
  MwShellScrollbar,
  MwShellScrollThumb,
  MwShellScrollViewport,
} from '#design/frame/shell-scroll.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import {
  MwTableBody,
  MwTableCaption,
  MwTableCell,
  MwTableHead,
  MwTableRow,
  Table,
  TableHeadings,
} from '#design/table/table.tsx'
import { Meta } from '#design/type/text.tsx'
import { resolveBindings, resolveRowBindings, textOf } from '../bindings.ts'
import { formatDateTimeCell } from '../date-time-cell.tsx'
import { guardInvalidNumbers } from '../invalid-number-guard.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { eventOf } from './action-event.ts'

type Column = { readonly label: string; readonly key?: unknown; readonly numeric?: unknown; readonly format?: unknown }
type Row = readonly unknown[] | Readonly<Record<string, unknown>>

export const tablePart = (surface: SurfaceContext): PartRenderer =>
  function table(component, base) {
    const columns = surface.rows(component.columns, base)
    const rows = surface.resolve(component.rows, base) ?? []
    if (!areColumns(columns) || !Array.isArray(rows) || !areRows(rows, columns)) return mismatch
    const caption = surface.string(component.caption, base)
    const action = isRecord(component.rowAction) ? rowAction(surface, component, component.rowAction, base) : undefined
    return (
      <MwShellScrollArea>
        <MwShellScrollViewport role="region" aria-label={caption ?? 'Table records'} {...stylex.props(styles.viewport)}>
          <Table>
            {caption !== undefined && <MwTableCaption>{caption}</MwTableCaption>}
            <TableHeadings>
              {columns.map(({ label, numeric }, index) => (
                <MwTableHead key={index} numeric={numeric === true}>
                  {label}
                </MwTableHead>
              ))}
              {action && <MwTableHead>Actions</MwTableHead>}
            </TableHeadings>
            <MwTableBody>
              {rows.map((row, index) => (
                <MwTableRow key={index}>
                  {columns.map((column, position) => {
                    const text = textOf(cellOf(row, column, position)) ?? ''
                    return (
                      <MwTableCell key={position} numeric={column.numeric === true}>
                        {column.format === 'datetime' ? formatDateTimeCell(text) : text}
                      </MwTableCell>
                    )
                  })}
                  {action && <MwTableCell>{action(row, index, textOf(cellOf(row, columns[0], 0)))}</MwTableCell>}
                </MwTableRow>
              ))}
            </MwTableBody>
          </Table>
        </MwShellScrollViewport>
        <MwShellScrollbar>
          <MwShellScrollThumb />
        </MwShellScrollbar>
      </MwShellScrollArea>
    )
  }

const areColumns = (columns: readonly unknown[]): columns is readonly Column[] =>
  columns.every(column => isRecord(column) && typeof column.label === 'string')

const areRows = (rows: readonly unknown[], columns: readonly Column[]): rows is readonly Row[] =>
  // `every` would pass over the empty places of a list.
  Array.from(rows).every(
    row =>
      Array.isArray(row) ||
      (isRecord(row) && columns.every(({ key }) => typeof key === 'string' && Object.hasOwn(row, key))),
  )

const cellOf = (row: Row, column: Column | undefined, position: number): unknown =>
  Array.isArray(row) ? row[position] : (row as Readonly<Record<string, unknown>>)[String(column?.key)]

const mismatch = (
  <FailureCallout title="Table fields don’t match">
    Each column needs a field key that exists in the current records. Update this view to show the data.
  </FailureCallout>
)

/** Draws the button of a row, which reads that row. */
function rowAction(
  { data, onAction, pathOf, send }: SurfaceContext,
  component: Parameters<PartRenderer>[0],
  { label, action, confirm }: Readonly<Record<string, unknown>>,
  base: string,
) {
  const event = eventOf(action)
  const rowsPath = pathOf(component.rows, base)
  return (row: Row, index: number, firstCell: string | undefined) => {
    const text = resolveRowBindings(label, row, data)
    const context = resolveRowBindings(event?.context, row, data)
    if (!event || typeof text !== 'string' || !text.trim() || !isRecord(context) || hasMissing(context)) {
      return <Meta>Action unavailable: row fields don’t match.</Meta>
    }
    const press = (button: Element) => {
      const rowPath = rowsPath === undefined ? undefined : `${rowsPath}/${index}`
      if (guardInvalidNumbers(button, event.context, rowPath)) return undefined
      const contextFrom = (read: unknown) => {
        const rows = resolveBindings(component.rows, base, read)
        return resolveRowBindings(event.context, Array.isArray(rows) ? rows[index] : undefined, read)
      }
      return send({ component, name: event.name, context: contextFrom })
    }
    return (
      <QuietButton
        aria-label={firstCell === undefined ? text : `${text} ${firstCell}`}
        data-agent-confirm={typeof confirm === 'string' ? confirm : undefined}
        disabled={!onAction}
        onClick={({ currentTarget }) => press(currentTarget)}
      >
        <MwButtonSpinner />
        {text}
      </QuietButton>
    )
  }
}

const hasMissing = (value: unknown): boolean =>
  value === undefined || (typeof value === 'object' && value !== null && Object.values(value).some(hasMissing))

const styles = stylex.create({ viewport: { height: 'auto', maxHeight: '30vh' } })
