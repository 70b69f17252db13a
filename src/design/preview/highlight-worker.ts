import { answerWith } from '#src/lib/ask-worker.ts'
import { highlightFile, type WrittenFile } from './highlight-file.ts'

answerWith(async (file: WrittenFile) => highlightFile(file))
