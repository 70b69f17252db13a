import { expect, test } from 'vitest'
import type { Mentionable } from '../message-view/view-composer.ts'
import { composerTriggers } from './composer-triggers.ts'
import { findTypedReference, tokenizeKnownReferences } from './known-references.ts'

const person = (name: string): Mentionable => ({ id: name.toLowerCase(), name })
const mentionables = [
  person('Ann'),
  person('Ann Lee'),
  { name: 'Guest' },
  { name: 'Helper', bot: true, seed: 'b1' },
  ...Array.from({ length: 9 }, (_, index) => person(`Zoe${index}`)),
]
const triggers = composerTriggers({
  mentionables,
  references: {
    search: query =>
      [{ kind: 'channel' as const, id: 'c1', label: 'general' }].filter(({ label }) => label.startsWith(query)),
  },
  customEmoji: [],
})
const suggest = (char: string, query: string) =>
  triggers
    .find(trigger => trigger.char === char)
    ?.search(query)
    .map(({ label }) => label)

test('each trigger suggests its own kind of thing', () => {
  expect(suggest('@', '')).toEqual(['here', 'Ann', 'Ann Lee', 'Guest', 'Helper', 'Zoe0', 'Zoe1', 'Zoe2'])
  expect([suggest('@', 'ÁNN'), suggest('#', 'gen')]).toEqual([['Ann', 'Ann Lee'], ['general']])
  expect([suggest('/', '')?.length, suggest('/', 'b')?.length, suggest('/', 'gif')]).toEqual([
    10,
    6,
    ['/gif', '/gif <search>'],
  ])
})

test.each([
  ['@Ann ', 0, 'ann'],
  ['Hi (@ann,', 4, 'ann'],
  ['@Ann Lee,', 0, 'ann lee'],
  ['see #general.', 4, 'c1'],
  ['@helper!', 0, 'b1'],
  ['@Anna ', undefined, undefined],
  ['mail@Ann ', undefined, undefined],
  ['@Ann is ', undefined, undefined],
  ['@Guest ', undefined, undefined],
  ['@Ann', undefined, undefined],
])('%j names a place at %s', (text, start, id) => {
  const typed = findTypedReference(text, triggers)
  expect([typed?.start, typed?.reference.id]).toEqual([start, id])
})

test('all known names in a text become references', () => {
  const token = expect.objectContaining({ value: 'ann', label: '@Ann' })
  const lee = expect.objectContaining({ value: 'ann lee' })
  expect(tokenizeKnownReferences(['Hi @Ann, @Anna and @Ann Lee!'], triggers)).toEqual([
    'Hi ',
    token,
    ', @Anna and ',
    lee,
    '!',
  ])
  const plain = ['a@Ann /bot :x']
  expect(tokenizeKnownReferences(plain, triggers)).toBe(plain)
})
