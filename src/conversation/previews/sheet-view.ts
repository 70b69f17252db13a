import type { PreviewSheet } from './preview-sheet.ts'

const MAX_ROWS = 500
const PAGE_ROWS = 50

export type SheetChoices = {
  /** The first row names the columns. */
  readonly headings: boolean
  readonly query: string
  /** From 0. */
  readonly page: number
}
export type SheetView = {
  readonly columns: readonly string[]
  /** Those of the page. */
  readonly rows: readonly (readonly string[])[]
  readonly status: string
  readonly page: number
  readonly lastPage: number
  /** How many rows all pages have. */
  readonly found: number
  readonly isFiltered: boolean
}

/** What a sheet's table shows by what was chosen. */
export function sheetView(sheet: PreviewSheet, { headings, query, page }: SheetChoices): SheetView {
  const data = headings ? sheet.rows.slice(1) : sheet.rows
  const shown = data.slice(0, MAX_ROWS)
  const wanted = query.trim().toLowerCase()
  const found = wanted ? shown.filter(row => row.some(cell => cell.toLowerCase().includes(wanted))) : shown
  const lastPage = Math.max(0, Math.ceil(found.length / PAGE_ROWS) - 1)
  const current = Math.min(page, lastPage)
  const names = headings ? sheet.rows[0] : undefined
  const width = Math.max(0, ...sheet.rows.map(row => row.length))
  const isCut = sheet.truncatedRows || data.length > MAX_ROWS
  return {
    columns: Array.from({ length: width }, (_, index) => names?.[index] || `Column ${index + 1}`),
    rows: found.slice(current * PAGE_ROWS, (current + 1) * PAGE_ROWS),
    status: [
      isCut ? `Showing the first ${MAX_ROWS} rows` : `${shown.length} ${shown.length === 1 ? 'row' : 'rows'}`,
      sheet.truncatedColumns && 'first 50 columns',
      wanted && `${found.length} match`,
    ]
      .filter(Boolean)
      .join(' · '),
    page: current,
    lastPage,
    found: found.length,
    isFiltered: wanted !== '',
  }
}

/** Such as "Rows 51–100 of 230". */
export const pageLabel = ({ page, rows, found }: SheetView): string =>
  `Rows ${page * PAGE_ROWS + 1}–${page * PAGE_ROWS + rows.length} of ${found}`
