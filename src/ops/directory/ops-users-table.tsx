import { MwTableBody, MwTableCell, MwTableHead, MwTableHeader, MwTableRow, Table } from '#design/table/table.tsx'
import { Text } from '#design/type/text.tsx'
import { dollars } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { AgeCell, PressableRow } from '../parts/table-rows.tsx'
import { CreditsCell, type DirectoryTableProps, NameCell, SortHead, TenantCell } from './directory-cells.tsx'
import { isLowOnCredit, type UserRow } from './directory-rows.ts'
import { GroupedRows } from './ops-group-row.tsx'

const COLUMNS = 7

export function OpsUsersTable({ rows, selected, onSelect, ...sorting }: DirectoryTableProps<UserRow>) {
  if (rows.length === 0) {
    return (
      <OpsEmpty
        title="No matching users"
        description="Try clearing the filter or searching by account id, handle, or email."
      />
    )
  }
  return (
    <Table striped={false} aria-label="Customer users">
      <MwTableHeader>
        <MwTableRow>
          <SortHead {...sorting} sortKey="name">
            User
          </SortHead>
          <SortHead {...sorting} sortKey="tenant">
            Tenant
          </SortHead>
          <MwTableHead>Access</MwTableHead>
          <SortHead {...sorting} sortKey="servers" numeric>
            Servers
          </SortHead>
          <SortHead {...sorting} sortKey="credits" numeric>
            Credits
          </SortHead>
          <SortHead {...sorting} sortKey="spend" numeric>
            30d spend
          </SortHead>
          <SortHead {...sorting} sortKey="seen" align="end">
            Seen
          </SortHead>
        </MwTableRow>
      </MwTableHeader>
      <MwTableBody>
        <GroupedRows
          rows={rows}
          colSpan={COLUMNS}
          labels={['Active', 'Banned']}
          isWell={({ status }) => status !== 'banned'}
        >
          {user => (
            <PressableRow
              key={user.id}
              selected={selected?.kind === 'user' && selected.id === user.id}
              onPress={() => onSelect({ kind: 'user', id: user.id })}
            >
              <UserCells user={user} onSelect={onSelect} />
            </PressableRow>
          )}
        </GroupedRows>
      </MwTableBody>
    </Table>
  )
}

type UserCellsProps = Pick<DirectoryTableProps<UserRow>, 'onSelect'> & { readonly user: UserRow }

const UserCells = ({ user, onSelect }: UserCellsProps) => (
  <>
    <NameCell
      id={user.id}
      name={user.name}
      shape="circle"
      detail={
        <Text variant="metadata" muted>
          {[user.email, user.client].filter(Boolean).join(' · ')}
        </Text>
      }
    >
      <Text variant="code" muted>
        @{user.handle}
      </Text>
    </NameCell>
    <TenantCell {...user} onSelect={onSelect} />
    <MwTableCell muted={!user.operator}>{accessOf(user)}</MwTableCell>
    <MwTableCell numeric>{user.ownedServerIds.length}</MwTableCell>
    <CreditsCell comped={user.comped} isLow={isLowOnCredit(user)}>
      {dollars(user.creditsUsd)}
    </CreditsCell>
    <MwTableCell numeric>{dollars(user.spend30dUsd)}</MwTableCell>
    <AgeCell time={user.lastActiveAt} />
  </>
)

const accessOf = ({ status, operator }: UserRow) =>
  status === 'banned' ? 'Suspended' : operator ? 'Operator' : 'Member'
