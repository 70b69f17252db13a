import { expect, test } from 'vitest'
import { boardColumns, orderAtIndex } from './board-order.ts'
import { Card } from './data.ts'

const card = (id: string, state: string, order: number, day: number) => {
  const at = `2026-11-0${day}T12:00:00Z`
  const texts = { projectId: 'p', key: id, title: '', body: '', intent: '', createdBy: 'a' }
  return Card.parse({ id, state, order, number: 1, ...texts, createdAt: at, updatedAt: at })
}

test('cards stand in their columns by order, then by age', () => {
  const cards = [card('late', 'open', 1, 2), card('early', 'open', 1, 1), card('top', 'open', -1, 3)]
  expect(boardColumns([...cards, card('done', 'done', 9, 1)])).toEqual({
    open: ['top', 'early', 'late'],
    inProgress: [],
    blocked: [],
    done: ['done'],
  })
})

test.each([
  [['x'], 0, 1],
  [['x', 'three'], 0, 2],
  [['one', 'x', 'two'], 1, 1.5],
  [['seven', 'x'], 1, 8],
  [['unknown', 'x', 'three'], 1, 2],
])('a card dropped in %j at %d gets the order %d', (column, index, order) => {
  const orders = new Map(Object.entries({ one: 1, two: 2, three: 3, seven: 7, x: 5 }))
  expect(orderAtIndex(column, index, orders)).toBe(order)
})
