import { expect, test } from 'vitest'
import { shortenScreenOutput } from './shorten-output.ts'

const shortened = (value: unknown, limit: number) => {
  const text = shortenScreenOutput(value, limit)
  expect(text.length).toBeLessThanOrEqual(limit)
  return JSON.parse(text) as unknown
}

test('what fits stays whole, and less than 256 characters are of no use', () => {
  expect(shortened({ a: [1] }, 256)).toEqual({ a: [1] })
  expect(() => shortenScreenOutput({}, 255)).toThrow(new RangeError('Screen output needs at least 256 characters.'))
})

test('long texts are cut between characters', () => {
  const text = `${'a'.repeat(4095)}${'🎈'.repeat(3000)}`
  const cut = { text: 'a'.repeat(4095), shortened: true, totalCharacters: 7095 }
  expect(shortened({ result: text }, 8000)).toEqual({ result: cut })
})

test('long lists and objects say how much is left out, and keep what counts', () => {
  const list = Array.from({ length: 200 }, (_, index) => 'x'.repeat(20) + index)
  expect(shortened({ list }, 4000)).toEqual({ list: { items: list.slice(0, 128), omittedItems: 72 } })
  const many = Object.fromEntries(list.map(text => [text, text]))
  const { entries, omittedEntries } = shortened({ ...many, ok: false }, 7000) as Record<string, object>
  expect([Object.keys(entries ?? {})[0], omittedEntries]).toEqual(['ok', 73])
})

test('of what never fits, the outcome is left', () => {
  const wide = (depth: number): unknown => (depth === 0 ? 1 : Array.from({ length: 9 }, () => wide(depth - 1)))
  const output = { shortened: true, omittedDetails: true, note: 'Read a specific control for more detail.' }
  const error = { message: 'No such thing. '.repeat(9), step: 2 }
  expect(shortened({ result: { ok: false, error, steps: wide(4) } }, 256)).toEqual({
    result: { ok: false, error: { message: error.message.slice(0, 64), step: 2 } },
    output,
  })
  expect(shortened({ error: '\0'.repeat(99), more: wide(4) }, 256)).toEqual({
    result: { error: true },
    output: { shortened: true, omittedDetails: true },
  })
})
