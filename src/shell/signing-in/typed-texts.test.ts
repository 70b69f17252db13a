import { expect, test } from 'vitest'
import { isEmailedCode, isResetCode } from './typed-texts.ts'

test.each([
  [' 123456 ', 'emailed'],
  ['123 456', 'none'],
  ['12345', 'none'],
  ['1234567', 'none'],
  ['aB3d-E5fG-7hJ9-kL2m', 'made by an admin'],
  ['aB3d-E5fG-7hJ9-kL2', 'none'],
])('%j is a code: %s', (text, kind) => {
  expect([isEmailedCode(text), isResetCode(text)]).toEqual([kind === 'emailed', kind !== 'none'])
})
