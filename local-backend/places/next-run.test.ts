import { expect, test } from 'vitest'
import type { Repeat } from '#modules/trigger/data.ts'
import { nextRun } from './next-run.ts'

const next = (repeat: Partial<Repeat>, after: string) =>
  nextRun({ every: 'cron', time: '09:00', timeZone: 'Europe/Berlin', ...repeat }, new Date(after))?.toISOString()

// 2026-11-27 is a Friday, and the clocks went back on 2026-10-25.
test.each<[Partial<Repeat>, string, string | undefined]>([
  [{ every: 'day' }, '2026-11-27T08:00:00Z', '2026-11-28T08:00:00.000Z'],
  [{ every: 'day' }, '2026-10-24T12:00:00Z', '2026-10-25T08:00:00.000Z'],
  [{ every: 'hour', time: '00:15' }, '2026-11-27T08:20:00Z', '2026-11-27T09:15:00.000Z'],
  [{ every: 'hour', time: '00:15' }, '2026-10-25T00:15:00Z', '2026-10-25T01:15:00.000Z'],
  [{ cron: '*/30 * * * 0' }, '2026-10-25T00:30:00Z', '2026-10-25T01:00:00.000Z'],
  [{ every: 'day', time: '02:30' }, '2026-10-25T01:30:00Z', '2026-10-26T01:30:00.000Z'],
  [{ every: 'weekdays' }, '2026-11-27T12:00:00Z', '2026-11-30T08:00:00.000Z'],
  [{ every: 'week', weekday: 0 }, '2026-11-27T12:00:00Z', '2026-11-29T08:00:00.000Z'],
  [{ every: 'minutes', intervalMinutes: 30 }, '2026-11-27T08:20:00Z', '2026-11-27T08:50:00.000Z'],
  [{ every: 'once', date: '2026-11-27' }, '2026-11-27T07:00:00Z', '2026-11-27T08:00:00.000Z'],
  [{ cron: '*/20 22-23 * * 7' }, '2026-11-29T22:45:00Z', '2026-12-06T21:00:00.000Z'],
  [{ cron: '0 0 29 2 *', timeZone: 'UTC' }, '2026-11-27T00:00:00Z', '2028-02-29T00:00:00.000Z'],
  [{ cron: '0 0 1 * 1', timeZone: 'UTC' }, '2026-11-27T00:00:00Z', '2026-11-30T00:00:00.000Z'],
  [{ every: 'once', date: '2026-11-26' }, '2026-11-27T07:00:00Z', undefined],
  [{ every: 'week' }, '2026-11-27T07:00:00Z', undefined],
  [{ every: 'day', timeZone: 'Atlantis' }, '2026-11-27T07:00:00Z', undefined],
  [{ cron: '0 0 30 2 *' }, '2026-11-27T07:00:00Z', undefined],
  [{ cron: '60 * * * *' }, '2026-11-27T07:00:00Z', undefined],
  [{ cron: '* * * *' }, '2026-11-27T07:00:00Z', undefined],
])('%j after %s runs at %s', (repeat, after, at) => expect(next(repeat, after)).toBe(at))
