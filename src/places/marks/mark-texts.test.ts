import { expect, test } from 'vitest'
import { iconLabel, markIconKeys, searchIcons } from './mark-icons.ts'
import { markText, parseMark } from './stored-mark.ts'

test.each([
  ['', markIconKeys],
  ['chart', ['chart-bar', 'chart-line', 'chart-pie']],
  ['2', ['building-2', 'flower-2', 'gamepad-2', 'trash-2']],
  ['pet', ['cat', 'dog', 'paw-print']],
  ['sea', ['search', 'fish', 'anchor', 'ship']],
  ['AI', ['bot', 'sparkles', 'brain', 'target', 'mountain', 'mail']],
  ['game play', ['gamepad-2']],
  ['xyz', []],
])('"%s" finds icons, best first', (query, keys) => {
  expect(searchIcons(query)).toEqual(keys)
})

test('an icon is named by its key unless it has a label', () => {
  expect((['map-pin', 'flower-2', 'sparkles'] as const).map(iconLabel)).toEqual(['Map pin', 'Flower', 'Magic wand'])
})

test.each([
  ['rocket', { icon: 'rocket' }],
  ['rocket:blue', { icon: 'rocket', color: 'blue' }],
  [':red', { color: 'red' }],
  ['rocket:purple', { icon: 'rocket' }],
  ['{"icon":"spaceship","color":"teal"}', { color: 'teal' }],
  ['{"icon":', undefined],
  ['{"icon":"constructor"}', undefined],
  [{ icon: 'bug', color: 'cyan' }, { icon: 'bug' }],
  [{}, undefined],
  ['🚀', undefined],
  ['', undefined],
  [null, undefined],
])('a stored mark %j reads as %j', (stored, mark) => expect(parseMark(stored)).toEqual(mark))

test.each([
  [{ icon: 'bug' }, 'bug'],
  [{ color: 'red' }, '{"color":"red"}'],
  [{ icon: 'bug', color: 'red' }, '{"icon":"bug","color":"red"}'],
  [{}, null],
  [undefined, null],
] as const)('%j is stored as %j', (mark, text) => {
  expect(markText(mark)).toBe(text)
})
