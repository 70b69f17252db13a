import { expect, test } from 'vitest'
import { enumOption } from './enum-option.ts'
import { escapeIdPart } from './escape-id-part.ts'

test('an option text gives a known value, false, or the fallback', () => {
  const parse = enumOption(['start', 'end'], 'start')
  expect([null, 'false', 'end', 'middle'].map(parse)).toEqual([undefined, false, 'end', 'start'])
})

test('keys can stand in ids', () => {
  expect(escapeIdPart('a b%')).toBe('a%20b%25')
  expect(escapeIdPart('é/b')).toBe('é/b')
})
