import { expect, test } from 'vitest'
import { parseTokens, serializeTokens } from './token-text.ts'
import { normalizeTokenValue, sliceTokenValue, spliceTokenValue, type TokenInputValue } from './token-value.ts'

const ada = { type: 'mention', value: 'u1', label: 'Ada' }
const plain = (value: TokenInputValue) =>
  value.map(part => (typeof part === 'string' ? part : [part.type, part.value, part.label]))

test.each([
  { text: 'Hi [@Ada](mention:u1)!', parts: ['Hi ', ['mention', 'u1', 'Ada'], '!'] },
  { text: String.raw`\[@Ada](mention:u1)`, parts: ['[@Ada](mention:u1)'] },
  { text: String.raw`\\[@Ada](mention:u1)`, parts: ['\\', ['mention', 'u1', 'Ada']] },
  { text: '[@Ada](a mention:u1)', parts: ['[@Ada](a mention:u1)'] },
  { text: '[@Ada [@](a:)', parts: [['a', '', 'Ada [@']] },
  { text: '[@](a:)[@never closed', parts: [['a', '', ''], '[@never closed'] },
  { text: '[@a](b:c(d) [@Ada](mention:u1)', parts: ['[@a](b:c(d) ', ['mention', 'u1', 'Ada']] },
  { text: String.raw`C:\temp and a \ alone`, parts: [String.raw`C:\temp and a \ alone`] },
])('reads $text', ({ text, parts }) => {
  expect(plain(parseTokens(text))).toEqual(parts)
})

test.each([
  { name: 'a text that looks like a token', value: [String.raw`\[@Ada](mention:u1) \\[@`] },
  { name: 'backslashes before a token', value: [String.raw`a\\`, ada, '\\', ada] },
  { name: 'brackets and lines in a token', value: [{ type: 'x-1', value: String.raw`a(b)\)`, label: '[\n]\\]' }] },
])('$name comes back as it was written', ({ value }) => {
  const written = normalizeTokenValue(value)
  expect(plain(parseTokens(serializeTokens(written)))).toEqual(plain(written))
})

test('a long text full of half tokens is read at once', () => {
  const text = '[@\\'.repeat(20_000) + '[@'.repeat(20_000) + '](a:'
  const begin = performance.now()
  expect(serializeTokens(parseTokens(text)).length).toBeGreaterThan(text.length)
  expect(performance.now() - begin).toBeLessThan(1000)
})

test('every token keeps an id of its own', () => {
  const [first, second, third] = normalizeTokenValue([{ ...ada, id: 't42' }, { ...ada, id: 't42' }, ada])
  expect([first, second, third]).toMatchObject([{ id: 't42' }, { id: 't43' }, { id: 't44' }])
  const value = normalizeTokenValue(['a', '\u200B', '', 'b\u200Bc', ada, ''])
  expect(value).toMatchObject(['abc', ada])
  expect(sliceTokenValue(value, 1, 3)).toEqual(['bc'])
  expect(sliceTokenValue(value, 3)).toEqual([value[1]])
  expect(spliceTokenValue(value, { start: 1, end: 4 }, ['-'])).toEqual(['a-'])
})
