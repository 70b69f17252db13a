import { expect, test } from 'vitest'
import { searchDayRange } from './day-range.ts'
import { parseSearchQuery } from './search-query.ts'

const none = { from: [], in: [], mentions: [], has: [] }
const NOON = Date.UTC(2027, 4, 10, 12)
const at = (day: number) => Date.UTC(2027, 4, day)

test.each([
  [
    'launch from:@Reviewer has:images before:2027-05-01',
    { text: 'launch', from: ['reviewer'], has: ['image'], before: at(1) },
  ],
  ['during:today after:yesterday', { text: '', after: at(10), before: at(11) }],
  ['has:video report before:2027-02-30', { text: 'report' }],
  ['from: report xfrom:ann', { text: 'from: report xfrom:ann' }],
  ['FROM:Ann  in:#app mentions:@ a  b', { text: 'a b', from: ['ann'], in: ['app'] }],
])('%s', (query, parsed) => {
  expect(parseSearchQuery(query, 'UTC', NOON)).toEqual({ ...none, ...parsed })
})

test.each([
  ['2027-07-01', 'America/New_York', '2027-07-01T04:00:00Z', 24],
  ['2027-03-14', 'America/New_York', '2027-03-14T05:00:00Z', 23],
  // Here the clocks go from midnight to one.
  ['2018-11-04', 'America/Sao_Paulo', '2018-11-04T03:00:00Z', 23],
  ['2022-03-27', 'Asia/Beirut', '2022-03-26T22:00:00Z', 23],
  ['today', 'Pacific/Auckland', '2027-05-10T12:00:00Z', 24],
])('%s in %s', (word, zone, start, hours) => {
  const range = searchDayRange(word, zone, NOON)
  expect(range?.start).toBe(Date.parse(start))
  expect(range && (range.end - range.start) / 3_600_000).toBe(hours)
})

test('an unknown day or time zone is no range', () => {
  expect([searchDayRange('2027-13-01', 'UTC'), searchDayRange('today', 'Nowhere')]).toEqual([undefined, undefined])
})
