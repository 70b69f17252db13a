import mammoth from 'mammoth'
import { answerWith } from '#src/lib/ask-worker.ts'
import { checkUnpackedSize } from './check-unpacked-size.ts'

answerWith(async (bytes: Uint8Array<ArrayBuffer>) => {
  await checkUnpackedSize(bytes)
  const { value } = await mammoth.convertToHtml({ arrayBuffer: bytes.buffer })
  return value
})
