import { expect, test } from 'vitest'
import { normalizeRendererPath } from './bundle-path.ts'

test.each([
  ['/main/index.html', 'main/index.html'],
  ['//a//./b', 'a/b'],
  ['a/../b', 'b'],
  ['', undefined],
  ['/', undefined],
  ['a/..', undefined],
  ['../x', undefined],
  ['a/../../x', undefined],
  ['a\\..\\x', undefined],
  ['a\0.js', undefined],
])('%j becomes %j', (path, normal) => {
  expect(normalizeRendererPath(path)).toBe(normal)
})
