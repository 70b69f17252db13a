import * as stylex from '@stylexjs/stylex'
import { isRecord } from '#core/json-schema.ts'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { chartSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { textOf } from './bindings.ts'
import type { PartName } from './catalog/parts-catalog.ts'

const ROWS = [0, 1, 2, 3]
const BLANK_COLUMNS = [{}, {}, {}]

/** Holds the place of a part whose data are being read. */
export function PartSkeleton({ part, columns }: { readonly part: PartName; readonly columns: readonly unknown[] }) {
  if (part === 'Table') return <TableSkeleton columns={columns.length > 0 ? columns : BLANK_COLUMNS} />
  if (part === 'Chart') return <Skeleton variant="block" {...stylex.props(styles.chart)} />
  if (part !== 'List') return <Skeleton variant="block" />
  return (
    <MwStack>
      <Skeleton variant="block" />
      <Skeleton variant="block" />
      <Skeleton variant="block" />
    </MwStack>
  )
}

const TableSkeleton = ({ columns }: { readonly columns: readonly unknown[] }) => (
  <Table aria-hidden="true">
    <TableHeadings>
      {columns.map((column, index) => (
        <MwTableHead key={index}>{(isRecord(column) && textOf(column.label)) || <Skeleton />}</MwTableHead>
      ))}
    </TableHeadings>
    <MwTableBody>
      {ROWS.map(row => (
        <MwTableRow key={row}>
          {columns.map((_, index) => (
            <MwTableCell key={index}>
              <Skeleton />
            </MwTableCell>
          ))}
        </MwTableRow>
      ))}
    </MwTableBody>
  </Table>
)

const styles = stylex.create({ chart: { height: chartSizeTokens.sizeHeightDefault } })
