import { expect, test } from 'vitest'
import { findTrigger } from './find-trigger.ts'
import type { TriggerRule } from './trigger-rule.ts'

const people: TriggerRule = { char: '@' }
const command: TriggerRule = { char: '/', boundary: 'start' }

test.each<{ text: string; rules?: TriggerRule[]; query?: string; start?: number }>([
  { text: '@', query: '' },
  { text: 'Hi @ad', query: 'ad' },
  { text: 'me@ad' },
  { text: '(@ad', query: 'ad' },
  { text: '\uFFFC@ad', query: 'ad' },
  { text: '@ad lo' },
  { text: '@ad lo', rules: [{ ...people, spaces: true }], query: 'ad lo' },
  { text: '@ad  lo', rules: [{ ...people, spaces: true }] },
  { text: '@a b ', rules: [{ ...people, spaces: 2 }], query: 'a b ' },
  { text: '@a b c', rules: [{ ...people, spaces: 2 }] },
  { text: `@${'a'.repeat(50)}`, query: 'a'.repeat(50) },
  { text: `@${'a'.repeat(51)}` },
  { text: '＠ad', query: 'ad' },
  { text: '@𝒳é', query: '𝒳é' },
  { text: '/gif', query: 'gif' },
  { text: 'a /gif' },
  { text: '/gif', start: 3 },
  { text: 'a\n:x', rules: [{ char: ':', boundary: 'line' }], query: 'x' },
  { text: 'a :x', rules: [{ char: ':', boundary: 'line' }] },
  { text: 'a:x', rules: [{ char: ':', boundary: 'anywhere', pattern: /\w/g }], query: 'x' },
  { text: '@a @b', query: 'b' },
])('$text', ({ text, rules = [people, command], query, start = 0 }) => {
  expect(findTrigger(text, start, rules)?.match.query).toBe(query)
})
