import { MwTableBody, MwTableCell, MwTableHeader, MwTableRow, Table } from '#design/table/table.tsx'
import { Text } from '#design/type/text.tsx'
import { dollars } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { AgeCell, PressableRow } from '../parts/table-rows.tsx'
import { TonedText } from '../parts/tones.tsx'
import { type DirectoryTableProps, NameCell, RecordLink, SortHead, TenantCell, UsageCell } from './directory-cells.tsx'
import { type ServerRow, voiceCapOf, voiceShareOf } from './directory-rows.ts'
import { GroupedRows } from './ops-group-row.tsx'

const COLUMNS = 7
/** The part of its cap, in percent, from which a server is warned of. */
const NEAR_CAP = 80

type OpsServersTableProps = DirectoryTableProps<ServerRow> & { readonly defaultVoiceCap: number }

export function OpsServersTable({ rows, defaultVoiceCap, selected, onSelect, ...sorting }: OpsServersTableProps) {
  if (rows.length === 0) {
    return (
      <OpsEmpty
        title="No matching servers"
        description="Try clearing the filter or searching by server name, owner handle, or id."
      />
    )
  }
  return (
    <Table striped={false} aria-label="Customer servers">
      <MwTableHeader>
        <MwTableRow>
          <SortHead {...sorting} sortKey="name">
            Server
          </SortHead>
          <SortHead {...sorting} sortKey="tenant">
            Tenant
          </SortHead>
          <SortHead {...sorting} sortKey="owner">
            Owner
          </SortHead>
          <SortHead {...sorting} sortKey="members" numeric>
            Members
          </SortHead>
          <SortHead {...sorting} sortKey="voice">
            Voice cap
          </SortHead>
          <SortHead {...sorting} sortKey="spend" numeric>
            30d spend
          </SortHead>
          <SortHead {...sorting} sortKey="seen" align="end">
            Activity
          </SortHead>
        </MwTableRow>
      </MwTableHeader>
      <MwTableBody>
        <GroupedRows
          rows={rows}
          colSpan={COLUMNS}
          labels={['Open', 'Closed']}
          isWell={({ status }) => status === 'open'}
        >
          {server => (
            <PressableRow
              key={server.id}
              selected={selected?.kind === 'server' && selected.id === server.id}
              onPress={() => onSelect({ kind: 'server', id: server.id })}
            >
              <ServerCells server={server} defaultVoiceCap={defaultVoiceCap} onSelect={onSelect} />
            </PressableRow>
          )}
        </GroupedRows>
      </MwTableBody>
    </Table>
  )
}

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
          <Text variant="code" muted>
            {id} · {server.projects} projects · {server.bots} bots
          </Text>
        }
      >
        <Text muted>{kind}</Text>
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
