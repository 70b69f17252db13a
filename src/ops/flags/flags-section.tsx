import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import type { OpsFlag } from '#modules/ops/data.ts'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import { opsAgo } from '../console/ops-values.ts'
import { ShortCell, SubjectCell } from '../parts/table-rows.tsx'
import { flagValueText } from './flag-texts.ts'
import { OpsFlagControl } from './ops-flag-control.tsx'

export const FlagsSection = ({ data, onSetFlag }: OpsSectionProps) => (
  <RuntimeFlagsTable flags={data.flags} onSetFlag={onSetFlag} />
)

type RuntimeFlagsTableProps = {
  readonly flags: readonly OpsFlag[]
  readonly onSetFlag: (key: string, value: OpsFlag['value']) => void
}

export const RuntimeFlagsTable = ({ flags, onSetFlag }: RuntimeFlagsTableProps) => (
  <MwStack gap={3}>
    <MwRow justify="between" gap={3}>
      <MutedText>
        Changes write directly to runtime flags and propagate immediately with an audit trail entry.
      </MutedText>
      <MutedText variant="code">{flags.length} active bindings</MutedText>
    </MwRow>
    <Table sticky="end" striped={false} aria-label="Operational runtime flags">
      <TableHeadings>
        <MwTableHead>Flag key</MwTableHead>
        <MwTableHead>Type</MwTableHead>
        <MwTableHead>Active value</MwTableHead>
        <MwTableHead>Last changed</MwTableHead>
        <MwTableHead align="end">Control</MwTableHead>
      </TableHeadings>
      <MwTableBody>
        {flags.map(flag => (
          <MwTableRow key={flag.key}>
            <SubjectCell>
              <MwStack gap={0} paddingBlock={1}>
                <Text variant="code">{flag.key}</Text>
                <MutedText>{flag.description}</MutedText>
              </MwStack>
            </SubjectCell>
            <ShortCell muted>
              <Text variant="code">{flag.kind}</Text>
            </ShortCell>
            <ShortCell>
              <Text variant="code">{flagValueText(flag)}</Text>
            </ShortCell>
            <MwTableCell muted>
              {flag.updatedBy} · {opsAgo(flag.updatedAt)}
            </MwTableCell>
            <MwTableCell align="end">
              <OpsFlagControl flag={flag} flags={flags} onSetFlag={onSetFlag} />
            </MwTableCell>
          </MwTableRow>
        ))}
      </MwTableBody>
    </Table>
  </MwStack>
)
