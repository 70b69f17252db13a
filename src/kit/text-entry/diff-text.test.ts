import { expect, test } from 'vitest'
import { movedOffset } from './diff-text.ts'

test.each([
  { previous: 'heLlo|', next: 'hello|' },
  { previous: 'x->| y', next: 'x→| y' },
  { previous: 'abX|cdef', next: 'abX|cde' },
  { previous: '1234|', next: '1,234|' },
  { previous: 'Tom’s| ', next: 'tom-s| ' },
])('a caret keeps its place when $previous becomes $next', ({ previous, next }) => {
  const text = (marked: string) => marked.replace('|', '')
  expect(movedOffset(text(previous), text(next), previous.indexOf('|'))).toBe(next.indexOf('|'))
})
