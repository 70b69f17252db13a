import { MwTableBody, MwTableCell, MwTableHead, MwTableHeader, MwTableRow, Table } from '#design/table/table.tsx'
import { Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import { dollars, shareOf } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { PressableRow } from '../parts/table-rows.tsx'
import { CreditsCell, type DirectoryTableProps, NameCell, SortHead, UsageCell } from './directory-cells.tsx'
import type { TenantRow } from './directory-rows.ts'

/** The part of its seats, in percent, from which a tenant is warned of. */
const NEARLY_FULL = 85

export function OpsTenantsTable({ rows, selected, onSelect, ...sorting }: DirectoryTableProps<TenantRow>) {
  if (rows.length === 0) {
    return (
      <OpsEmpty
        title="No matching tenants"
        description="Business servers with configured company email domains appear here as organization tenants."
      />
    )
  }
  return (
    <Table striped={false} aria-label="Organization tenants">
      <MwTableHeader>
        <MwTableRow>
          <SortHead {...sorting} sortKey="name">
            Tenant
          </SortHead>
          <MwTableHead>Email domains</MwTableHead>
          <SortHead {...sorting} sortKey="plan">
            Plan
          </SortHead>
          <SortHead {...sorting} sortKey="seats">
            Seats
          </SortHead>
          <SortHead {...sorting} sortKey="credits" numeric>
            Credits
          </SortHead>
          <SortHead {...sorting} sortKey="spend" numeric>
            30d spend
          </SortHead>
        </MwTableRow>
      </MwTableHeader>
      <MwTableBody>
        {rows.map(tenant => (
          <PressableRow
            key={tenant.id}
            selected={selected?.kind === 'tenant' && selected.id === tenant.id}
            onPress={() => onSelect({ kind: 'tenant', id: tenant.id })}
          >
            <TenantCells {...tenant} />
          </PressableRow>
        ))}
      </MwTableBody>
    </Table>
  )
}

function TenantCells({ id, name, domains, plan, comped, seats, seatCap, status, ...tenant }: TenantRow) {
  const share = Math.min(100, shareOf(seats, seatCap))
  return (
    <>
      <NameCell
        id={id}
        name={name}
        shape="tile"
        detail={
          <Text variant="code" muted>
            {id} · {counted(tenant.serverIds.length, 'server')}
          </Text>
        }
      />
      <MwTableCell muted>
        <Text variant="code">{domains.join(', ') || '—'}</Text>
      </MwTableCell>
      <MwTableCell>
        {plan}
        {comped && ' · Comped'}
      </MwTableCell>
      <UsageCell
        label={`Seat usage for ${name}`}
        share={share}
        tone={share >= NEARLY_FULL ? 'warning' : undefined}
        text={`${seats}/${seatCap}`}
        textTone="muted"
      />
      <CreditsCell comped={comped} isLow={status === 'low-credit'}>
        {dollars(tenant.creditsUsd)}
      </CreditsCell>
      <MwTableCell numeric>{dollars(tenant.spend30dUsd)}</MwTableCell>
    </>
  )
}
