import { expect, test } from 'vitest'
import { mentionPattern, mentionsName } from './mentions.ts'

test.each([
  ['scout', 'Hi @Scout, look', true],
  ['scout', 'ask @scout.', true],
  ['scout', 'ask@scout', true],
  ['scout', '@scouts @scout_2 @scout-b', false],
  ['scout', '@scout.b', false],
  ['scout', 'scout', false],
  ['ann.b', '@ann.b!', true],
  ['ann.b', '@annxb', false],
  ['élan', '@ÉLAN', true],
  ['a(b', '@a(b', true],
])('%s in %j: %s', (name, text, mentioned) => expect(mentionsName(name, text)).toBe(mentioned))

test('of names that begin alike the longer one is mentioned', () => {
  const found = 'Ask @Ann Lee, @ann and @anna.'.match(mentionPattern(['Ann', 'Ann Lee', '']))
  expect(found).toEqual(['@Ann Lee', '@ann'])
})
