import { MwRow } from '#design/layout/stacks.tsx'
import { MwTableCell, MwTableRow } from '#design/table/table.tsx'
import { Meta, Text } from '#design/type/text.tsx'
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
        <Meta>{count}</Meta>
      </MwRow>
    </MwTableCell>
  </MwTableRow>
)
