import mammoth from 'mammoth'
import { answerWith } from './ask-worker.ts'
import { checkUnpackedSize } from './check-unpacked-size.ts'

answerWith(async bytes => {
  await checkUnpackedSize(bytes)
  const { value } = await mammoth.convertToHtml({ arrayBuffer: bytes.buffer })
  return value
})
