import { answerWith } from './ask-worker.ts'
import { readWorkbookSheets } from './read-workbook-sheets.ts'

answerWith(readWorkbookSheets)
