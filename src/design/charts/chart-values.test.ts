import { expect, test } from 'vitest'
import { chartXFormatter, type ChartUnit, extent, formatChartValue, toChartX } from './chart-values.ts'

test.each<[number, ChartUnit, string]>([
  [12_345, 'count', '12.3K'],
  [-12_345, 'count', '-12.3K'],
  [1234.56, 'count', '1,234.6'],
  [12.34, 'percent', '12.3%'],
  [0.01234, 'ms', '0.0123 ms'],
  [12.6, 'ms', '13 ms'],
  [12, 'usd', '$12'],
  [12.5, 'usd', '$12.50'],
  [1.25, 'hours', '1.3h'],
  [90.04, 'seconds', '90 s'],
  [512, 'bytes', '512 B'],
  [1536, 'bytes', '1.5 KB'],
  [5 * 1024 ** 5, 'bytes', '5,120 TB'],
])('%d in %s is written as %s', (value, unit, text) => expect(formatChartValue(value, unit)).toBe(text))

test.each([
  { value: '2025-05-01', x: new Date('2025-05-01T00:00Z') },
  { value: '2025-05-01T10:30', x: new Date('2025-05-01T10:30Z') },
  { value: '2025-05-01 10:30:00', x: new Date('2025-05-01T10:30Z') },
  { value: '2025-05-01T10:30+02:00', x: new Date('2025-05-01T08:30Z') },
  { value: '2025-05-01 hotfix', x: '2025-05-01 hotfix' },
  { value: 3, x: 3 },
  { value: true, x: 'true' },
  { value: null, x: '' },
])('$value stands at $x', ({ value, x }) => expect(toChartX(value)).toEqual(x))

test.each([
  { dates: ['2025-05-01', '2025-06-02'], text: 'May 1' },
  { dates: ['2025-05-01T09:05Z', '2025-05-01T15:00Z'], text: '9:05 AM' },
  { dates: ['2025-05-01T09:05Z', '2025-05-03'], text: 'May 1, 9:05 AM' },
])('$dates.0 is written as $text', ({ dates, text }) => {
  const positions = dates.map(toChartX)
  expect(chartXFormatter(positions)(positions[0] ?? '')).toBe(text)
})

test('the extent of more values than a call takes arguments', () => {
  expect(extent(Array.from({ length: 500_000 }, (_, index) => index))).toEqual([0, 499_999])
  expect(extent([])).toEqual([])
})
