import { expect, test } from 'vitest'
import { parseTags } from './parse-tags.ts'

test('typed tags lose blanks and repeats', () => expect(parseTags(' a, b,, a ,c')).toEqual(['a', 'b', 'c']))
