import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import { FilterButtons } from '#src/forms/filter-buttons.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'
import { MOST_LOADED, type OpsData } from '../console/ops-data.ts'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import type { OpsTarget } from '../console/ops-values.ts'
import { chips, directoryRows, type DirectorySection, type OpsSort, opsSortToggle } from './directory-rows.ts'
import { OpsServersTable } from './ops-servers-table.tsx'
import { OpsTenantsTable } from './ops-tenants-table.tsx'
import { OpsUsersTable } from './ops-users-table.tsx'

type OpsDirectoryProps = Pick<OpsData, 'users' | 'servers' | 'tenants'> & {
  readonly section: DirectorySection
  readonly defaultVoiceCap: number
  readonly selected: OpsTarget | undefined
  readonly onSelect: (target: OpsTarget) => void
}

/** Shows the three support sections, whose search and order are one. */
export const DirectorySections = ({ activeSection, data, ...props }: OpsSectionProps) => (
  <OpsDirectory
    section={activeSection === 'servers' || activeSection === 'tenants' ? activeSection : 'users'}
    users={data.users}
    servers={data.servers}
    tenants={data.tenants}
    defaultVoiceCap={props.defaultVoiceCap}
    selected={props.selected}
    onSelect={props.onInspect}
  />
)

/** The customers that were loaded, filtered and sorted here. */
export function OpsDirectory({ section, defaultVoiceCap, selected, onSelect, ...rows }: OpsDirectoryProps) {
  const [search, setSearch] = useState('')
  const [chosen, setChosen] = useState<Readonly<Record<DirectorySection, string>>>({
    users: 'all',
    servers: 'all',
    tenants: 'all',
  })
  const [sort, setSort] = useState<OpsSort>({ key: 'seen', direction: 'descending' })
  const view = { chip: chosen[section], search, sort, defaultVoiceCap }
  const table = {
    sort,
    selected,
    onSelect,
    onToggleSort: (key: string) => setSort(current => opsSortToggle(current, key)),
  }
  const shown = {
    users: () => {
      const users = directoryRows('users', rows.users, view)
      return { count: users.length, body: <OpsUsersTable {...table} rows={users} /> }
    },
    servers: () => {
      const servers = directoryRows('servers', rows.servers, view)
      const body = <OpsServersTable {...table} rows={servers} defaultVoiceCap={defaultVoiceCap} />
      return { count: servers.length, body }
    },
    tenants: () => {
      const tenants = directoryRows('tenants', rows.tenants, view)
      return { count: tenants.length, body: <OpsTenantsTable {...table} rows={tenants} /> }
    },
  }
  const { count, body } = shown[section]()
  return (
    <MwStack gap={3}>
      <MwRow justify="between" gap={3}>
        <FilterButtons
          filters={chips[section]}
          chosen={view.chip}
          onChoose={id => setChosen({ ...chosen, [section]: id })}
        />
        <SearchBox
          size="small"
          label={`Filter ${section}`}
          placeholder={`Filter ${section} by name, handle, ID…`}
          value={search}
          onValueChange={setSearch}
          className={stylex.props(styles.search).className}
        />
      </MwRow>
      {body}
      <MwRow justify="between" gap={3}>
        <Meta>
          Showing {count} {section}
        </Meta>
        {rows[section].length >= MOST_LOADED && <Meta>{`Only the first ${MOST_LOADED} are here to be found`}</Meta>}
        <Meta>Click any row to inspect</Meta>
      </MwRow>
    </MwStack>
  )
}

const styles = stylex.create({ search: { maxWidth: '100%', width: '22rem' } })
