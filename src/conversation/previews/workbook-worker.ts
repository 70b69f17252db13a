import { answerWith } from '#src/lib/ask-worker.ts'
import { readWorkbookSheets } from './read-workbook-sheets.ts'

answerWith(readWorkbookSheets)
