import Papa from 'papaparse'

const MAX_CSV_ROWS = 502
const MAX_ROWS = 501
const MAX_COLUMNS = 50

/** One table of a spreadsheet, as much of it as a preview shows. */
export type PreviewSheet = {
  readonly name: string
  /** They may differ in length. */
  readonly rows: readonly (readonly string[])[]
  /** More rows were there. */
  readonly truncatedRows: boolean
  /** Some row had more cells. */
  readonly truncatedColumns: boolean
}

export function capSheetRows(rows: readonly (readonly string[])[]): Omit<PreviewSheet, 'name'> {
  const kept = rows.slice(0, MAX_ROWS)
  return {
    rows: kept.map(row => row.slice(0, MAX_COLUMNS)),
    truncatedRows: rows.length > MAX_ROWS,
    truncatedColumns: kept.some(row => row.length > MAX_COLUMNS),
  }
}

/** Reads the beginning of a file of comma-separated values; `isCut` says that the text isn't the whole file. */
export function parseCsvSheet(name: string, text: string, isCut: boolean): PreviewSheet {
  const rows: string[][] = []
  let hasMore = false
  Papa.parse<string[]>(text, {
    skipEmptyLines: true,
    step({ data }, parser) {
      if (rows.length < MAX_CSV_ROWS) rows.push(data)
      else {
        hasMore = true
        parser.abort()
      }
    },
  })
  const sheet = capSheetRows(rows)
  return { name, ...sheet, truncatedRows: sheet.truncatedRows || hasMore || isCut }
}

export function cellText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString().slice(0, 10)
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''
}
