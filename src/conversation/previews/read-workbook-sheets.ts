import readWorkbook from 'read-excel-file/web-worker'
import { checkUnpackedSize } from './check-unpacked-size.ts'
import { capSheetRows, cellText, type PreviewSheet } from './preview-sheet.ts'

/** Reads the tables of an Excel workbook. Only a worker may import it: a file can hold up the page. */
export async function readWorkbookSheets(bytes: Uint8Array<ArrayBuffer>): Promise<readonly PreviewSheet[]> {
  await checkUnpackedSize(bytes)
  const sheets = await readWorkbook(new Blob([bytes]))
  return sheets.map(({ sheet, data }) => ({ name: sheet, ...capSheetRows(data.map(row => row.map(cellText))) }))
}
