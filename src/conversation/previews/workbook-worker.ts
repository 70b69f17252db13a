import readWorkbook from 'read-excel-file/web-worker'
import { answerWith, withoutWords } from './ask-worker.ts'
import { checkUnpackedSize } from './check-unpacked-size.ts'
import { capSheetRows, cellText, type PreviewSheet } from './preview-sheet.ts'

answerWith(async (bytes): Promise<readonly PreviewSheet[]> => {
  await checkUnpackedSize(bytes)
  const sheets = await withoutWords(readWorkbook(new Blob([bytes])))
  return sheets.map(({ sheet, data }) => ({ name: sheet, ...capSheetRows(data.map(row => row.map(cellText))) }))
})
