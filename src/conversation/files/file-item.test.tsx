import { expect, test } from 'vitest'
import { checkExamples } from '#design/testing/check-examples.tsx'
import * as fileItemExamples from './file-item.examples.tsx'
import { messageFileSize } from './file-looks.ts'

test('everybody can use it in each of its states', () => checkExamples(fileItemExamples))

test.each([
  [1023, '1023 B'],
  [1536, '2 KB'],
  [1_572_864, '1.5 MB'],
])('%d bytes read %s', (bytes, text) => expect(messageFileSize(bytes)).toBe(text))
