import mammoth from 'mammoth'
import { answerWith, withoutWords } from './ask-worker.ts'
import { checkUnpackedSize } from './check-unpacked-size.ts'

answerWith(async bytes => {
  await checkUnpackedSize(bytes)
  const { value } = await withoutWords(mammoth.convertToHtml({ arrayBuffer: bytes.buffer }))
  return value
})
