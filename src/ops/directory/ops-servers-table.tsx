import { MwTableCell } from '#design/table/table.tsx'
import { MutedText } from '#design/type/text.tsx'
import { dollars } from '../parts/ops-numbers.ts'
import { AgeCell } from '../parts/table-rows.tsx'
import { TonedText } from '../parts/tones.tsx'
import { NameCell, RecordLink, TenantCell, UsageCell } from './directory-cells.tsx'
import { type ServerRow, voiceCapOf, voiceShareOf } from './directory-rows.ts'
import { DirectoryTable, type DirectoryTableProps } from './directory-table.tsx'

const columns = [
  { label: 'Server', sortKey: 'name' },
  { label: 'Tenant', sortKey: 'tenant' },
  { label: 'Owner', sortKey: 'owner' },
  { label: 'Members', sortKey: 'members', numeric: true },
  { label: 'Voice cap', sortKey: 'voice' },
  { label: '30d spend', sortKey: 'spend', numeric: true },
  { label: 'Activity', sortKey: 'seen', align: 'end' },
] as const
const groups = { labels: ['Open', 'Closed'], isWell: ({ status }: ServerRow) => status === 'open' } as const
/** The part of its cap, in percent, from which a server is warned of. */
const NEAR_CAP = 80

type OpsServersTableProps = DirectoryTableProps<ServerRow> & { readonly defaultVoiceCap: number }

export const OpsServersTable = ({ defaultVoiceCap, ...props }: OpsServersTableProps) => (
  <DirectoryTable
    {...props}
    kind="server"
    label="Customer servers"
    columns={columns}
    emptyHint="Try clearing the filter or searching by server name, owner handle, or id."
    groups={groups}
  >
    {server => <ServerCells server={server} defaultVoiceCap={defaultVoiceCap} onSelect={props.onSelect} />}
  </DirectoryTable>
)

type ServerCellsProps = Pick<OpsServersTableProps, 'defaultVoiceCap' | 'onSelect'> & { readonly server: ServerRow }

function ServerCells({ server, defaultVoiceCap, onSelect }: ServerCellsProps) {
  const { id, name, kind, status, voiceHours, ownerId } = server
  const share = Math.min(100, Math.round(voiceShareOf(server, defaultVoiceCap) * 100))
  const isNear = share >= NEAR_CAP
  return (
    <>
      <NameCell
        id={id}
        name={name}
        shape="tile"
        detail={
          <MutedText variant="code">
            {id} · {server.projects} projects · {server.bots} bots
          </MutedText>
        }
      >
        <MutedText>{kind}</MutedText>
        {server.joinsPaused && status === 'open' && <TonedText tone="warning">· Joins paused</TonedText>}
      </NameCell>
      <TenantCell {...server} onSelect={onSelect} />
      <MwTableCell>
        <RecordLink target={{ kind: 'user', id: ownerId }} onSelect={onSelect}>
          @{server.ownerHandle}
        </RecordLink>
      </MwTableCell>
      <MwTableCell numeric>{server.members}</MwTableCell>
      <UsageCell
        label={`Voice usage for ${name}`}
        share={share}
        tone={share >= 100 ? 'destructive' : isNear ? 'warning' : undefined}
        text={`${voiceHours.toFixed(1)}/${voiceCapOf(server, defaultVoiceCap)}h`}
        textTone={isNear ? 'warning' : undefined}
      />
      <MwTableCell numeric>{dollars(server.spend30dUsd)}</MwTableCell>
      <AgeCell time={server.lastActiveAt} />
    </>
  )
}
