import { expect, test } from 'vitest'
import type { Reference } from './reference.ts'
import { formatReference, referenceTokens, splitReferences, withoutLinks } from './reference-links.ts'

test.each<[Reference, string]>([
  [{ kind: 'channel', id: 'c(1)', label: '#general' }, '[#general](channel:c%281%29)'],
  [{ kind: 'person', id: 'u/1 é', label: 'Ann [Lee] \\' }, String.raw`[@Ann \[Lee\] \\](person:u%2F1%20%C3%A9)`],
  [{ kind: 'chat', id: '1', label: '#plans' }, '[#plans](chat:1)'],
])('writes and reads %o', (reference, text) => {
  expect(formatReference(reference)).toBe(text)
  const label = reference.kind === 'channel' ? 'general' : reference.label
  expect(splitReferences(`a ${text} b`)).toEqual(['a ', { ...reference, label }, ' b'])
})

test.each(['', 'no link', '[x](robot:1)', '[x](constructor:1)', '[x](person:%E0)', `[${'x'.repeat(201)}](person:1)`])(
  'leaves %s as text',
  text => expect(splitReferences(text)).toEqual(text ? [text] : []),
)

test('a reference of an unknown kind is written as its name alone', () => {
  expect(formatReference({ kind: 'robot', id: '1', label: 'R[1]' })).toBe(String.raw`R\[1\]`)
  expect(formatReference({ kind: 'robot', id: '1' })).toBe('')
})

test('keeps a token through its text, with a blank for a line break', () => {
  const [token] = referenceTokens.parse(referenceTokens.format({ id: '1', type: 'card', value: 'k', label: 'a\nb' }))
  expect(token).toEqual({ type: 'card', value: 'k', label: 'a b' })
  expect(referenceTokens.format({ id: '1', type: 'command', value: 'x', label: '/[x]' })).toBe('/[x]')
})

test('names stand for links while a text is changed', () => {
  const text = '[@Ann](person:1) and [@Ann Lee](person:2)'
  const { shown, withLinks } = withoutLinks(text)
  expect(shown).toBe('@Ann and @Ann Lee')
  expect(withLinks(shown)).toBe(text)
  expect(withLinks('@Ann Lee, @Anna, @Ann.')).toBe('[@Ann Lee](person:2), @Anna, [@Ann](person:1).')
  expect(withoutLinks('a').withLinks('b')).toBe('b')
  expect(withoutLinks('Planning: [Plan](thread:1)').withLinks('Plan')).toBe('[Plan](thread:1)')
})

test.each([
  ['two people of one name', '[@Sam](person:1) and [@Sam](person:2)'],
  ['a name that reads like a longer one', '[Release](project:1) notes: [Release notes](card:2)'],
  ['names with letters behind them', '[@Tom](person:1)s Boot, [@Tom](person:1)さん, [@Tom](person:1)-Team'],
  ['the same words beside a link', 'Plan: [Plan](thread:1) is ready. `Plan` your week'],
])('a change elsewhere leaves %s as they were', (_, text) => {
  const { shown, withLinks } = withoutLinks(text)
  expect(withLinks(`So: ${shown}!`)).toBe(`So: ${text}!`)
})
