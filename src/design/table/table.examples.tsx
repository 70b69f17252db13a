import type { ComponentProps } from 'react'
import {
  MwTableBody,
  MwTableCaption,
  MwTableCell,
  MwTableHead,
  MwTableHeader,
  MwTableRow,
  MwTableSortButton,
  Table,
} from './table.tsx'

const SERVERS = [
  {
    name: 'Harborlight',
    people: 1204,
    plan: 'Team',
    note: 'Asked for a second region, which is being set up this week',
  },
  { name: 'Northwind', people: 87, plan: 'Free', note: '' },
  { name: 'Southbank Rowing Club', people: 12, plan: 'Free', note: 'Moved here in May' },
  { name: 'Tidewater', people: 3, plan: 'Team', note: 'Paid for by its owner' },
]

type Props = ComponentProps<typeof Table> & { readonly selected?: string; readonly hovered?: string }

const Servers = ({ selected, hovered, ...table }: Props) => (
  <Table {...table}>
    <MwTableCaption>All servers of this region</MwTableCaption>
    <MwTableHeader>
      <MwTableRow>
        <MwTableHead aria-sort="none">
          <MwTableSortButton>Name</MwTableSortButton>
        </MwTableHead>
        <MwTableHead numeric aria-sort="descending">
          <MwTableSortButton>People</MwTableSortButton>
        </MwTableHead>
        <MwTableHead>Plan</MwTableHead>
        <MwTableHead>Note</MwTableHead>
      </MwTableRow>
    </MwTableHeader>
    <MwTableBody>
      {SERVERS.map(({ name, people, plan, note }) => (
        <MwTableRow
          key={name}
          aria-selected={name === selected || undefined}
          data-preview={name === hovered ? 'hover' : undefined}
        >
          <MwTableHead scope="row">{name}</MwTableHead>
          <MwTableCell numeric>{people}</MwTableCell>
          <MwTableCell>{plan}</MwTableCell>
          <MwTableCell muted>{note}</MwTableCell>
        </MwTableRow>
      ))}
    </MwTableBody>
  </Table>
)

export const examples = {
  'striped, hovered and selected': <Servers hovered="Northwind" selected="Tidewater" />,
  flush: <Servers flush />,
  'long text is cut off': <Servers truncate striped={false} />,
  'the first column stays': (
    <div
      style={{ width: 400 }}
      ref={element => {
        element?.firstElementChild?.scrollBy(60, 0)
      }}
    >
      <Servers wide truncate sticky="start" />
    </div>
  ),
  permissions: (
    <Table wide>
      <MwTableHeader>
        <MwTableRow>
          <MwTableHead>Permission</MwTableHead>
          <MwTableHead align="center">Members</MwTableHead>
          <MwTableHead align="center">Guests</MwTableHead>
        </MwTableRow>
      </MwTableHeader>
      <MwTableBody>
        {['Write messages', 'Start calls'].map(permission => (
          <MwTableRow key={permission}>
            <MwTableHead scope="row">{permission}</MwTableHead>
            {['Members', 'Guests'].map(role => (
              <MwTableCell key={role} align="center">
                <input type="checkbox" aria-label={`${role}: ${permission}`} />
              </MwTableCell>
            ))}
          </MwTableRow>
        ))}
      </MwTableBody>
    </Table>
  ),
}
