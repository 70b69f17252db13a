import { expect, test } from 'vitest'
import { fileSizeText, formatFileSize, messageFileSize } from './file-size.ts'

test.each([
  [0, '0 B', '0 B'],
  [1023, '1023 B', '1023 B'],
  [1536, '1.5 KB', '1.5 KB'],
  [1024 ** 2 - 1, '1024.0 KB', '1024.0 KB'],
  [25 * 1024 ** 2, '25.0 MB', '25.0 MB'],
  [1024 ** 3, '1.0 GB', '1024.0 MB'],
])('%i bytes are %s', (bytes, text, inLists) => {
  expect([formatFileSize(bytes), fileSizeText(bytes)]).toEqual([text, inLists])
})

test.each([
  [1023, '1023 B'],
  [1536, '2 KB'],
  [1_572_864, '1.5 MB'],
])('%i bytes are %s where there is little room', (bytes, text) => expect(messageFileSize(bytes)).toBe(text))
