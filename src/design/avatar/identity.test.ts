import { expect, test } from 'vitest'
import { identityInitials, identityTint } from './identity.ts'

test.each([
  ['ops_bot', 'OB'],
  ['Mara Lindqvist-Okafor', 'ML'],
  ['x', 'X'],
  ['élan', 'ÉL'],
  ['👩‍🚀 fox', '👩‍🚀F'],
  ['  ', 'OP'],
])('the initials of "%s" are %s', (name, initials) => expect(identityInitials(name)).toBe(initials))

test('ids have tints of their own', () => {
  expect(['', 'a', 'b', 'ab'].map(identityTint)).toEqual(['blue', 'cyan', 'pink', 'orange'])
})
