import type { OpsData } from '../console/ops-data.ts'

export type UserRow = OpsData['users'][number]
export type ServerRow = OpsData['servers'][number]
export type TenantRow = OpsData['tenants'][number]

/** The rows of each section. */
type Rows = { readonly users: UserRow; readonly servers: ServerRow; readonly tenants: TenantRow }
export type DirectorySection = keyof Rows

export type OpsSort = { readonly key: string; readonly direction: 'ascending' | 'descending' }

/** Another column starts with its highest values. */
export const opsSortToggle = ({ key, direction }: OpsSort, pressed: string): OpsSort => ({
  key: pressed,
  direction: key === pressed && direction === 'descending' ? 'ascending' : 'descending',
})

const LOW_CREDIT_USD = 20
export const isLowOnCredit = ({ comped, status, creditsUsd }: Pick<UserRow, 'comped' | 'status' | 'creditsUsd'>) =>
  !comped && status !== 'banned' && creditsUsd < LOW_CREDIT_USD

type Voice = Pick<ServerRow, 'voiceHours' | 'voiceCapOverride'>

export const voiceCapOf = ({ voiceCapOverride }: Pick<Voice, 'voiceCapOverride'>, defaultCap: number): number =>
  voiceCapOverride ?? defaultCap

/** 1 is all of it; there may be more. */
export const voiceShareOf = (server: Voice, defaultCap: number): number =>
  server.voiceHours / Math.max(1, voiceCapOf(server, defaultCap))

const NEAR_CAP = 0.75

type Chip<Row> = {
  readonly id: string
  readonly label: string
  readonly passes: (row: Row, defaultCap: number) => boolean
}

const all = { id: 'all', label: 'All', passes: () => true }

export const chips: { readonly [Section in DirectorySection]: readonly Chip<Rows[Section]>[] } = {
  users: [
    all,
    { id: 'operator', label: 'Operators', passes: ({ operator }) => operator },
    { id: 'comped', label: 'Comped', passes: ({ comped }) => comped },
    { id: 'low-credit', label: 'Low credit', passes: user => isLowOnCredit(user) },
    { id: 'banned', label: 'Banned', passes: ({ status }) => status === 'banned' },
  ],
  servers: [
    all,
    { id: 'business', label: 'Business', passes: ({ kind }) => kind === 'business' },
    {
      id: 'near-cap',
      label: 'Near voice cap',
      passes: (server, defaultCap) => server.status === 'open' && voiceShareOf(server, defaultCap) >= NEAR_CAP,
    },
    { id: 'paused', label: 'Joins paused', passes: ({ joinsPaused }) => joinsPaused },
    { id: 'closed', label: 'Closed', passes: ({ status }) => status === 'closed' },
  ],
  tenants: [
    all,
    { id: 'comped', label: 'Comped', passes: ({ comped }) => comped },
    { id: 'low-credit', label: 'Low credit', passes: ({ status }) => status === 'low-credit' },
  ],
}

const searched: { readonly [Section in DirectorySection]: (row: Rows[Section]) => readonly string[] } = {
  users: ({ handle, name, email, tenantName, id }) => [handle, name, email, tenantName, id],
  servers: ({ name, ownerHandle, tenantName, id }) => [name, ownerHandle, tenantName, id],
  tenants: ({ name, domains, id }) => [name, ...domains, id],
}

/** What each column sorts by; a section goes by `usual` where it lacks the column. */
const sorted: {
  readonly [Section in DirectorySection]: {
    readonly usual: (row: Rows[Section]) => number
    readonly columns: Readonly<Record<string, (row: Rows[Section]) => string | number>>
  }
} = {
  users: {
    usual: ({ lastActiveAt }) => Date.parse(lastActiveAt),
    columns: {
      name: ({ name }) => name,
      tenant: ({ tenantName }) => tenantName,
      servers: ({ ownedServerIds }) => ownedServerIds.length,
      credits: ({ creditsUsd }) => creditsUsd,
      spend: ({ spend30dUsd }) => spend30dUsd,
    },
  },
  servers: {
    usual: ({ lastActiveAt }) => Date.parse(lastActiveAt),
    columns: {
      name: ({ name }) => name,
      tenant: ({ tenantName }) => tenantName,
      owner: ({ ownerHandle }) => ownerHandle,
      members: ({ members }) => members,
      voice: ({ voiceHours }) => voiceHours,
      spend: ({ spend30dUsd }) => spend30dUsd,
    },
  },
  tenants: {
    usual: ({ spend30dUsd }) => spend30dUsd,
    columns: {
      name: ({ name }) => name,
      plan: ({ plan }) => plan,
      seats: ({ seats }) => seats,
      credits: ({ creditsUsd }) => creditsUsd,
    },
  },
}

export type DirectoryView = {
  readonly chip: string
  readonly search: string
  readonly sort: OpsSort
  readonly defaultVoiceCap: number
}

/** The rows that the view leaves, in its order. */
export function directoryRows<Section extends DirectorySection>(
  section: Section,
  rows: readonly Rows[Section][],
  { chip, search, sort, defaultVoiceCap }: DirectoryView,
): readonly Rows[Section][] {
  const wanted = search.trim().toLowerCase()
  const chosen = chips[section].find(({ id }) => id === chip)
  const { usual, columns } = sorted[section]
  const valueOf = (Object.hasOwn(columns, sort.key) && columns[sort.key]) || usual
  const sign = sort.direction === 'ascending' ? 1 : -1
  return rows
    .filter(row => chosen?.passes(row, defaultVoiceCap) ?? true)
    .filter(row => !wanted || searched[section](row).some(text => text.toLowerCase().includes(wanted)))
    .toSorted((a, b) => sign * compare(valueOf(a), valueOf(b)))
}

const compare = (a: string | number, b: string | number): number =>
  typeof a === 'string' ? a.localeCompare(String(b)) : a - Number(b)
