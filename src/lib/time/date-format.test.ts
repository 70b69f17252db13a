import { afterEach, expect, test, vi } from 'vitest'
import { dateFormat } from './date-format.ts'

afterEach(() => void vi.restoreAllMocks())

test.each([
  ['de-DE', 'h23', 'Tuesday, December 29, 15:05'],
  ['en-GB', 'h23', 'Tuesday 29 December, 15:05'],
  ['en-US', 'h12', 'Tuesday, December 29, 3:05 PM'],
])('on a system in %s dates are English, with its hours', (locale, hourCycle, text) => {
  const system = new Intl.DateTimeFormat().resolvedOptions()
  const shown = { ...system, locale, hourCycle } as Intl.ResolvedDateTimeFormatOptions
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValue(shown)
  const options = { weekday: 'long', month: 'long', day: 'numeric', hour: 'numeric', minute: '2-digit' } as const
  const said = dateFormat(options)('UTC').format(new Date('2026-12-29T15:05:00Z'))
  expect(said.replace(' at ', ', ').replaceAll('\u202f', ' ')).toBe(text)
})
