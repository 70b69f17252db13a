import { expect, test } from 'vitest'
import { deleteExtent } from './text-steps.ts'

const before = (text: string, inputType = 'deleteContentBackward') =>
  text.slice(0, deleteExtent(text, text.length, inputType))
const after = (text: string, inputType = 'deleteContentForward') => text.slice(deleteExtent(text, 0, inputType))

test.each([
  { name: 'a letter', text: 'ab', left: 'a' },
  { name: 'a letter outside the first plane', text: 'a𝒳', left: 'a' },
  { name: 'an accent', text: 'e\u0301', left: 'e' },
  { name: 'a syllable sign', text: 'नि', left: 'न' },
  { name: 'a flag', text: '🇩🇪🇫🇷', left: '🇩🇪' },
  { name: 'a joined emoji', text: 'a👩🏽‍💻', left: 'a' },
  { name: 'a heart', text: '❤️', left: '' },
  { name: 'a key', text: '11️⃣', left: '1' },
])('Backspace deletes $name', ({ text, left }) => {
  expect(before(text)).toBe(left)
})

test.each([
  { text: 'two words  ', left: 'two ' },
  { text: 'to \uFFFC ', left: 'to \uFFFC' },
  { text: 'to \uFFFC', left: 'to ' },
  { text: 'line\n', left: 'line' },
  { text: 'line\n  ', left: 'line\n' },
])('word by word, $text becomes $left', ({ text, left }) => {
  expect(before(text, 'deleteWordBackward')).toBe(left)
})

test('line by line, the break goes last', () => {
  expect(before('one\ntwo', 'deleteSoftLineBackward')).toBe('one\n')
  expect(before('one\n', 'deleteSoftLineBackward')).toBe('one')
  expect(after('one\ntwo', 'deleteHardLineForward')).toBe('\ntwo')
  expect(after('\ntwo', 'deleteHardLineForward')).toBe('two')
  expect(after('👩🏽‍💻!')).toBe('!')
  expect(after(' one two', 'deleteWordForward')).toBe(' two')
  expect(deleteExtent('\n', 0, 'deleteSoftLineBackward')).toBe(0)
})
