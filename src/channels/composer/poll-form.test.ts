import { expect, test } from 'vitest'
import { editAnswer, emptyPollForm, pollOf, removeAnswer } from './poll-form.ts'

const fill = (...texts: readonly string[]) =>
  texts.reduce((form, text, key) => editAnswer(form, key, text), { ...emptyPollForm, question: ' Film? ' })
const texts = ({ rows }: typeof emptyPollForm) => rows.map(({ text }) => text)

test('a row is added as long as the last one is filled, up to ten', () => {
  expect(texts(fill('a', 'b'))).toEqual(['a', 'b', ''])
  expect(texts(editAnswer(fill('a', 'b'), 1, ''))).toEqual(['a', '', ''])
  const full = fill(...'a b c d e f g h i j'.split(' '))
  expect(full.rows).toHaveLength(10)
  expect(texts(removeAnswer(full, 3)).join(' ')).toBe('a b c e f g h i j ')
})

test.each([
  [
    ['Yes', ' yes', 'No'],
    ['Yes', 'No'],
  ],
  [['Yes', 'YES '], undefined],
  [['Yes'], undefined],
])('the answers %j make a poll with %j', (given, answers) => {
  expect(pollOf(fill(...given))).toEqual(answers && { question: 'Film?', answers, multi: false })
})

test('without a question there is no poll', () => {
  expect(pollOf({ ...fill('a', 'b'), question: '  ' })).toBeUndefined()
})
