import { expect, test } from 'vitest'
import { cardOf } from '../card/testing/cards.ts'
import { dropOrder } from './drop-order.ts'
import { matchingCards } from './matching-cards.ts'

const cards = [
  cardOf('a', { order: 2 }),
  cardOf('hidden', { order: 2.5 }),
  cardOf('b', { order: 3 }),
  cardOf('c', { order: 7 }),
  cardOf('moved', { state: 'done' }),
]
const drop = (shown: readonly string[], among = cards) =>
  dropOrder({ id: 'moved', state: 'open', shown, index: shown.indexOf('moved') }, among)

test.each([
  [['moved', 'b', 'c'], 2],
  [['a', 'b', 'c', 'moved'], 8],
  [['a', 'moved', 'b', 'c'], 2.5],
  [['moved'], 1],
])('dropped into %j a card gets the order %d', (shown, order) => expect(drop(shown)).toEqual([order]))

test('a card dropped between equals stays there', () => {
  const equal = ['a', 'b', 'c'].map(id => cardOf(id, { order: 4 }))
  const among = [...equal, cardOf('d', { order: 5 }), cardOf('moved', { state: 'done' })]
  const [order, ...others] = drop(['a', 'moved', 'b', 'c', 'd'], among)
  expect([order, ...others.map(other => other.order)]).toEqual([4.25, 4.5, 4.75])
  expect(others.map(({ id }) => id)).toEqual(['b', 'c'])
})

test('the search finds the value of a priority, and not its label', () => {
  const found = (search: string) =>
    matchingCards([cardOf('1', { priority: 'high' }), cardOf('2', { tags: ['High tide'] }), cardOf('3')], search).map(
      ({ id }) => id,
    )
  expect([found(' HIGH '), found('No priority'), found('')]).toEqual([['1', '2'], [], ['1', '2', '3']])
})
