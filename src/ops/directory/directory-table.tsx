import type { ReactNode } from 'react'
import { MwTableBody, MwTableHead, MwTableSortButton, Table, TableHeadings } from '#design/table/table.tsx'
import type { OpsTarget } from '../console/ops-values.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { PressableRow } from '../parts/table-rows.tsx'
import type { OpsSort } from './directory-rows.ts'
import { OpsGroupRow } from './ops-group-row.tsx'

export type DirectoryTableProps<Row> = {
  readonly rows: readonly Row[]
  readonly sort: OpsSort
  readonly onToggleSort: (key: string) => void
  /** What the inspector shows. */
  readonly selected: OpsTarget | undefined
  readonly onSelect: (target: OpsTarget) => void
}

type Column = {
  readonly label: string
  /** The rows can't be sorted by a column without one. */
  readonly sortKey?: string
  readonly numeric?: boolean
  readonly align?: 'end'
}

type TableProps<Row> = DirectoryTableProps<Row> & {
  readonly kind: OpsTarget['kind']
  readonly label: string
  readonly columns: readonly Column[]
  /** Says what else could be searched for. */
  readonly emptyHint: string
  /** Those that are well stand before the others, each under its name. */
  readonly groups?: { readonly isWell: (row: Row) => boolean; readonly labels: readonly [well: string, others: string] }
  /** Draws the cells of a row. */
  readonly children: (row: Row) => ReactNode
}

/** Customers of one kind, each of which the inspector can show. */
export function DirectoryTable<Row extends { readonly id: string }>(props: TableProps<Row>) {
  const { kind, label, columns, emptyHint, groups, rows, sort, onToggleSort, selected, onSelect, children } = props
  if (rows.length === 0) return <OpsEmpty title={`No matching ${kind}s`} description={emptyHint} />
  const draw = (row: Row) => (
    <PressableRow
      key={row.id}
      selected={selected?.kind === kind && selected.id === row.id}
      onPress={() => onSelect({ kind, id: row.id })}
    >
      {children(row)}
    </PressableRow>
  )
  const drawGroup = (name: string, tone: 'success' | 'error', isMember: (row: Row) => boolean) => {
    const members = rows.filter(isMember)
    if (members.length === 0) return undefined
    return (
      <>
        <OpsGroupRow colSpan={columns.length} label={name} count={members.length} tone={tone} />
        {members.map(draw)}
      </>
    )
  }
  return (
    <Table striped={false} aria-label={label}>
      <TableHeadings>
        {columns.map(({ label: name, sortKey, ...look }) =>
          sortKey === undefined ? (
            <MwTableHead key={name}>{name}</MwTableHead>
          ) : (
            <MwTableHead key={name} {...look} aria-sort={sort.key === sortKey ? sort.direction : 'none'}>
              <MwTableSortButton onClick={() => onToggleSort(sortKey)}>{name}</MwTableSortButton>
            </MwTableHead>
          ),
        )}
      </TableHeadings>
      <MwTableBody>
        {groups ? (
          <>
            {drawGroup(groups.labels[0], 'success', groups.isWell)}
            {drawGroup(groups.labels[1], 'error', row => !groups.isWell(row))}
          </>
        ) : (
          rows.map(draw)
        )}
      </MwTableBody>
    </Table>
  )
}
