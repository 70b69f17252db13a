import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ownTimeZone } from './date-format.ts'
import { formatCalendarTime, formatClockTimeBare, formatDayLabel, formatRelativeTime } from './format-time.ts'
import { formatWhen } from './format-when.ts'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const at = (time: string) => new Date(time)

beforeEach(() => {
  vi.stubEnv('TZ', 'Europe/Berlin')
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

const itIs = (now: string) => vi.useFakeTimers({ toFake: ['Date'], now: at(now) })

test('a system that names no time zone counts in UTC', () => {
  vi.stubEnv('TZ', '')
  expect(ownTimeZone()).toBe('UTC')
})

test('what is less than a day old is told by its age', () => {
  itIs('2026-03-02T12:00')
  const ages = [0.4 * MINUTE_MS, 59.4 * MINUTE_MS, 59.6 * MINUTE_MS, 23 * HOUR_MS, 24 * HOUR_MS - 0.4 * MINUTE_MS]
  const texts = ages.map(age => formatRelativeTime(Date.now() - age))
  expect(texts.slice(0, 4)).toEqual(['just now', '59m ago', '1h ago', '23h ago'])
  expect(texts[4]).toMatch(/^(?!.*ago).*1/)
})

test.each([
  ['a month ends', '2026-03-01T09:00', '2026-02-28T23:00', 'Yesterday'],
  ['a day has 23 hours', '2026-03-30T00:30', '2026-03-28T23:45', undefined],
  ['a day has 23 hours', '2026-03-30T00:30', '2026-03-29T00:10', 'Yesterday'],
  ['a day has 25 hours', '2026-10-26T23:30', '2026-10-25T00:10', 'Yesterday'],
  ['it is the same day', '2026-10-26T23:30', '2026-10-26T00:00', 'Today'],
])('when %s, %s calls %s %s', (_, now, time, expected) => {
  itIs(now)
  const named = expected ?? expect.not.stringMatching(/day$/)
  expect(formatDayLabel(at(time))).toEqual(named)
  expect(formatCalendarTime(at(time)).startsWith(`${expected} at `)).toBe(expected !== undefined)
})

test('only another year is named', () => {
  itIs('2026-03-02T12:00')
  expect([formatCalendarTime(at('2026-01-09T10:11')), formatDayLabel(at('2026-01-09'))].join()).not.toMatch('2026')
  expect(formatCalendarTime(at('2025-12-31T10:11'))).toMatch(/2025(?!.*11)/)
  expect(formatDayLabel(at('2025-12-31'))).toMatch('2025')
})

test('a computer that travels shows the new time', () => {
  itIs('2026-03-02T12:00')
  const noon = new Date()
  expect(formatClockTimeBare(noon)).toBe('12:00')
  vi.stubEnv('TZ', 'Asia/Tokyo')
  expect(formatClockTimeBare(noon)).toMatch(/^(8|20):00$/)
})

test.each([
  ['UTC', '2026-11-27T15:05:00Z', '3:05 PM', 'Nov 27, 2026, 3:05 PM'],
  ['UTC', '2026-11-26T23:59:00Z', 'Nov 26', 'Nov 26, 2026, 11:59 PM'],
  ['Asia/Tokyo', '2026-11-26T23:59:00Z', '8:59 AM', 'Nov 27, 2026, 8:59 AM'],
  ['UTC', '2025-11-27T00:01:00.000Z', 'Nov 27, 2025', 'Nov 27, 2025, 12:01 AM'],
])('in %s, %s reads %s', (timeZone, time, label, full) => {
  const when = formatWhen(time, new Date('2026-11-27T00:01:00Z'), timeZone)
  expect(when).toEqual({ dateTime: time, label, full })
})
