import { expect, test } from 'vitest'
import { formatDueDate, isDueDate } from './due-date.ts'

test.each(['2026-12-15', '1900-01-01', '2028-02-29'])('%s is a due date', text => expect(isDueDate(text)).toBe(true))

test.each(['', '2026-02-30', '2026-13-01', '1899-12-31', '2026-12-15T09:00:00Z', '15.12.2026'])(
  '"%s" is no due date',
  text => expect(isDueDate(text)).toBe(false),
)

test('a due date is shown by its day, whatever the time', () => {
  expect(formatDueDate('2026-12-15')).toBe('Dec 15')
  expect(formatDueDate('2026-12-01T23:59:00.000Z')).toBe('Dec 1')
  expect(formatDueDate('soon')).toBe('soon')
})
