import { MwTableCell } from '#design/table/table.tsx'
import { Meta, MutedText } from '#design/type/text.tsx'
import { dollars } from '../parts/ops-numbers.ts'
import { AgeCell } from '../parts/table-rows.tsx'
import { CreditsCell, NameCell, TenantCell } from './directory-cells.tsx'
import { isLowOnCredit, type UserRow } from './directory-rows.ts'
import { DirectoryTable, type DirectoryTableProps } from './directory-table.tsx'

const columns = [
  { label: 'User', sortKey: 'name' },
  { label: 'Tenant', sortKey: 'tenant' },
  { label: 'Access' },
  { label: 'Servers', sortKey: 'servers', numeric: true },
  { label: 'Credits', sortKey: 'credits', numeric: true },
  { label: '30d spend', sortKey: 'spend', numeric: true },
  { label: 'Seen', sortKey: 'seen', align: 'end' },
] as const
const groups = { labels: ['Active', 'Banned'], isWell: ({ status }: UserRow) => status !== 'banned' } as const

export const OpsUsersTable = (props: DirectoryTableProps<UserRow>) => (
  <DirectoryTable
    {...props}
    kind="user"
    label="Customer users"
    columns={columns}
    emptyHint="Try clearing the filter or searching by account id, handle, or email."
    groups={groups}
  >
    {user => <UserCells user={user} onSelect={props.onSelect} />}
  </DirectoryTable>
)

type UserCellsProps = Pick<DirectoryTableProps<UserRow>, 'onSelect'> & { readonly user: UserRow }

const UserCells = ({ user, onSelect }: UserCellsProps) => (
  <>
    <NameCell
      id={user.id}
      name={user.name}
      shape="circle"
      detail={<Meta>{[user.email, user.client].filter(Boolean).join(' · ')}</Meta>}
    >
      <MutedText variant="code">@{user.handle}</MutedText>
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
