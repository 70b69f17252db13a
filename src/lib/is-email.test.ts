import { expect, test } from 'vitest'
import { isEmail } from './is-email.ts'

test.each([
  [' mara@tidepool.example ', true],
  ['mara@tidepool', false],
  ['ma ra@tidepool.example', false],
  ['mara@@tidepool.example', false],
])('%j is an address: %s', (text, expected) => expect(isEmail(text)).toBe(expected))
