import { expect, test } from 'vitest'
import { isSessionFileAccepted } from './session-files.ts'

test.each([
  ['a.png', 'image/png', true],
  ['a', 'Text/Plain; charset=utf-8', true],
  ['a', 'application/ld+json', true],
  ['a.rs', '', true],
  ['a.TOML', 'application/octet-stream', true],
  ['a.zip', 'application/zip', false],
  ['png', '', false],
  ['a.svg', 'image/svg', false],
])('%s of type “%s”: %s', (name, type, accepted) => expect(isSessionFileAccepted({ name, type })).toBe(accepted))
