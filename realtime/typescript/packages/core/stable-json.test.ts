import { expect, it } from 'vitest'
import { stableJson, viewId } from './stable-json.ts'

it('gives equal texts for inputs that differ only in the order of their members', () => {
  const text = '{"a":{"c":[3,{"e":5,"f":4}],"d":2},"b":1}'
  expect(stableJson({ b: 1, a: { d: 2, c: [3, { f: 4, e: 5 }] } })).toBe(text)
  expect(stableJson({ a: { c: [3, { e: 5, f: 4 }], d: 2, x: undefined }, b: 1 })).toBe(text)
  expect(viewId('bot', 'list', { limit: 20 })).toBe('bot.list:{"limit":20}')
})
