import { expect, test } from 'vitest'
import { sampleOpsData } from '../testing/sample-ops-data.ts'
import { directoryRows, type DirectorySection, type DirectoryView, opsSortToggle } from './directory-rows.ts'

const { users, servers } = sampleOpsData
const [mara, ben, cy] = users
const usual: DirectoryView = {
  chip: 'all',
  search: '',
  sort: { key: 'seen', direction: 'descending' },
  defaultVoiceCap: 50,
}
const namesOf = (section: DirectorySection, view: Partial<DirectoryView>) =>
  directoryRows(section, sampleOpsData[section] as never[], { ...usual, ...view }).map(({ name }) => name)

test.each([
  ['banned people aren’t low on credit', 'users', { chip: 'low-credit' }, [ben?.name]],
  ['a closed server isn’t near its cap', 'servers', { chip: 'near-cap' }, ['Tidepool']],
  ['a domain finds its tenant', 'tenants', { search: ' POOL.exa ' }, ['Tidepool']],
  ['a tenant finds its people', 'users', { search: 'tidepool' }, [mara?.name]],
  [
    'names are sorted as people do',
    'users',
    { sort: { key: 'name', direction: 'ascending' } },
    [ben?.name, cy?.name, mara?.name],
  ],
] as const)('%s', (_, section, view, names) => expect(namesOf(section, view)).toEqual(names))

test('a section without the column goes by its last activity', () => {
  const [older, newer] = servers.map((server, index) => ({ ...server, lastActiveAt: `2026-01-0${index + 1}` }))
  const sort = { key: 'credits', direction: 'descending' } as const
  expect(
    directoryRows(
      'servers',
      [older, newer].flatMap(row => row ?? []),
      { ...usual, sort },
    ),
  ).toEqual([newer, older])
})

test('a column is first sorted downwards, then upwards', () => {
  const byCredits = opsSortToggle(usual.sort, 'credits')
  expect(byCredits.direction).toBe('descending')
  expect(opsSortToggle(byCredits, 'credits').direction).toBe('ascending')
})
