import type { ReactNode } from 'react'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwTableCell, MwTableRow } from '#design/table/table.tsx'
import { Text } from '#design/type/text.tsx'
import { ToneDot } from '../parts/tones.tsx'

type OpsGroupRowProps = {
  readonly colSpan: number
  readonly label: string
  readonly count: number
  readonly tone: 'success' | 'error'
}

export const OpsGroupRow = ({ colSpan, label, count, tone }: OpsGroupRowProps) => (
  <MwTableRow>
    <MwTableCell colSpan={colSpan}>
      <MwRow gap={2}>
        <ToneDot tone={tone} />
        <Text variant="label">{label}</Text>
        <Text variant="metadata" muted>
          {count}
        </Text>
      </MwRow>
    </MwTableCell>
  </MwTableRow>
)

type GroupedRowsProps<Row> = {
  readonly rows: readonly Row[]
  readonly colSpan: number
  /** Those that are well, and the others. */
  readonly labels: readonly [well: string, others: string]
  readonly isWell: (row: Row) => boolean
  readonly children: (row: Row) => ReactNode
}

/** The rows that are well before the others, each under its name. */
export function GroupedRows<Row>({ rows, colSpan, labels, isWell, children }: GroupedRowsProps<Row>) {
  const groups = [
    { label: labels[0], tone: 'success', members: rows.filter(isWell) },
    { label: labels[1], tone: 'error', members: rows.filter(row => !isWell(row)) },
  ] as const
  return groups.map(
    ({ label, tone, members }) =>
      members.length > 0 && [
        <OpsGroupRow key={label} colSpan={colSpan} label={label} count={members.length} tone={tone} />,
        ...members.map(children),
      ],
  )
}
