import { expect, test } from 'vitest'
import { aChange } from '../testing/a-change.ts'
import { toLandedRecord } from '../record/landed-record.ts'
import { groupTrail, type PulseRow } from './group-trail.ts'
import { pulseStaleness, shortAge } from './trail-ages.ts'
import { toTrailEntry } from './trail-entry.ts'

const MINUTE = 60_000
const now = Date.parse('2030-01-02T12:00:00Z')
const ago = (minutes: number) => now - minutes * MINUTE

const entry = (id: string, minutes: number, state: 'landed' | 'verified' | 'attention' = 'landed', failed = 0) =>
  toTrailEntry(
    'p',
    'App',
    toLandedRecord(aChange({ id, state, landedAt: new Date(ago(minutes)).toISOString() })),
    'mara',
    failed,
  )
const pulse = (given: Partial<PulseRow>): PulseRow => ({
  id: 'p1',
  cause: 'timer',
  status: 'healthy',
  summary: 'All fine',
  at: now,
  passedChecks: 0,
  failedChecks: 0,
  changeIds: [],
  ...given,
})
const told = (groups: ReturnType<typeof groupTrail>) =>
  groups.map(({ label, entries }) => [label, ...entries.map(({ id }) => id)])

test('changes are grouped by their state', () => {
  const entries = [entry('old', 180), entry('new', 20), entry('broken', 5, 'landed', 1)]
  expect(told(groupTrail(entries, now))).toEqual([
    ['Needs attention', 'broken'],
    ['Recent on main', 'new'],
    ['Earlier on main', 'old'],
  ])
  expect(told(groupTrail([...entries, entry('good', 1, 'verified')], now))).toEqual([
    ['Needs attention', 'broken'],
    ['Recent on main', 'new', 'old'],
    ['Verified on main', 'good'],
  ])
})

test('a group says how it is', () => {
  expect(groupTrail([], now)).toMatchObject([
    {
      id: 'recent',
      headline: 'No changes landed on main yet',
      ageLabel: 'Now',
      statusText: 'Healthy',
      submeta: 'Across 1 project',
    },
  ])
  expect(groupTrail([entry('a', 1, 'attention')], now)).toMatchObject([
    { tone: 'warning', statusText: '1 follow-up note', headline: '1 change has follow-up findings' },
  ])
  expect(groupTrail([entry('a', 1, 'landed', 3), entry('b', 1, 'landed', 1)], now)).toMatchObject([
    { statusText: '2 checks failed on main', headline: '2 changes have failing checks on main' },
  ])
})

test('a pulse covers the half hour before it, and the changes that it names', () => {
  const entries = [entry('named', 300), entry('edge', 30), entry('before', 31)]
  const [group] = groupTrail(entries, now, 2, [pulse({ changeIds: ['named'], passedChecks: 3, sha: '3f1c9ab8d' })])
  expect(group?.entries.map(({ id }) => id)).toEqual(['edge', 'named'])
  expect(group).toMatchObject({ shortRow: '3/3 checks', submeta: '30m timer ran 1m ago · 3f1c9ab · Across 2 projects' })
  expect(groupTrail([], now, 1, [pulse({ status: 'failing' })])[0]?.statusText).toBe('1 failing check')
  expect(groupTrail([], now, 1, [pulse({ failedChecks: 2 })])[0]?.shortRow).toBe('2 failed')
})

test('ages are short, and a heartbeat is overdue after 45 minutes', () => {
  expect([1 / 3, 59, 90, 23 * 60 + 40].map(minutes => shortAge(ago(minutes), now))).toEqual(['1m', '59m', '2h', '1d'])
  expect([45, 46].map(minutes => pulseStaleness([{ at: ago(minutes) }, { at: ago(99) }], now).stale)).toEqual([
    false,
    true,
  ])
})
