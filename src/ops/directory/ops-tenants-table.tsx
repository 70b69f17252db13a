import { MwTableCell } from '#design/table/table.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import { dollars, shareOf } from '../parts/ops-numbers.ts'
import { CreditsCell, NameCell, UsageCell } from './directory-cells.tsx'
import type { TenantRow } from './directory-rows.ts'
import { DirectoryTable, type DirectoryTableProps } from './directory-table.tsx'

/** The part of its seats, in percent, from which a tenant is warned of. */
const NEARLY_FULL = 85
const columns = [
  { label: 'Tenant', sortKey: 'name' },
  { label: 'Email domains' },
  { label: 'Plan', sortKey: 'plan' },
  { label: 'Seats', sortKey: 'seats' },
  { label: 'Credits', sortKey: 'credits', numeric: true },
  { label: '30d spend', sortKey: 'spend', numeric: true },
] as const

export const OpsTenantsTable = (props: DirectoryTableProps<TenantRow>) => (
  <DirectoryTable
    {...props}
    kind="tenant"
    label="Organization tenants"
    columns={columns}
    emptyHint="Business servers with configured company email domains appear here as organization tenants."
  >
    {tenant => <TenantCells {...tenant} />}
  </DirectoryTable>
)

function TenantCells({ id, name, domains, plan, comped, seats, seatCap, status, ...tenant }: TenantRow) {
  const share = Math.min(100, shareOf(seats, seatCap))
  return (
    <>
      <NameCell
        id={id}
        name={name}
        shape="tile"
        detail={
          <MutedText variant="code">
            {id} · {counted(tenant.serverIds.length, 'server')}
          </MutedText>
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
