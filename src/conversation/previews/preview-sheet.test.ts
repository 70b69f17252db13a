import { expect, test } from 'vitest'
import { capSheetRows, cellText, parseCsvSheet } from './preview-sheet.ts'
import { pageLabel, sheetView } from './sheet-view.ts'

const lines = (count: number) => Array.from({ length: count }, (_, index) => `row ${index},"a\nb"`).join('\n\n')
const choices = { headings: true, query: '', page: 0 }

test.each([
  [10, '9 rows', '10 rows'],
  [2, '1 row', '2 rows'],
  [501, '500 rows', 'Showing the first 500 rows'],
  [1000, 'Showing the first 500 rows', 'Showing the first 500 rows'],
])('a file of %d lines has %s below its headings, and %s without', (count, withHeadings, without) => {
  const sheet = parseCsvSheet('a.csv', lines(count), false)
  expect(sheetView(sheet, choices).status).toBe(withHeadings)
  expect(sheetView(sheet, { ...choices, headings: false }).status).toBe(without)
})

test('names columns, filters rows and divides them into pages', () => {
  const wide = Array.from({ length: 60 }, (_, index) => (index === 1 ? '' : `c${index}`))
  const rows = Array.from({ length: 120 }, (_, index) => [index % 2 ? 'north harbour' : 'south'])
  const sheet = { name: 'Ports', ...capSheetRows([wide, ...rows]) }
  const view = sheetView(sheet, { ...choices, query: ' NORTH ', page: 9 })
  expect(view.status).toBe('120 rows · first 50 columns · 60 match')
  expect(view.columns.slice(0, 3)).toEqual(['c0', 'Column 2', 'c2'])
  expect(view.columns).toHaveLength(50)
  expect([view.rows.length, pageLabel(view)]).toEqual([10, 'Rows 51–60 of 60'])
})

test.each([
  [null, ''],
  [1.5, '1.5'],
  [false, 'false'],
  [new Date('2026-03-01T23:30:00Z'), '2026-03-01'],
  [new Date(NaN), ''],
])('the cell %s reads "%s"', (value, text) => expect(cellText(value)).toBe(text))
