import { expect, test } from 'vitest'
import type { Where } from '../rows/where.ts'
import { card, cardRecords } from '../testing/card-records.ts'
import { readPlans, readsForQuery } from './read-matching.ts'

const plans = readPlans(card, cardRecords.spec.records.Card.reads)
const ids = (where: Where) => readsForQuery('card.Card', plans, where).map(read => read.id)

test.each<[Where, string[]]>([
  [{ projectId: 'p1' }, ['list:{"projectId":"p1"}']],
  [{ projectId: 'p1', id: 'c1' }, ['get:{"id":"c1","projectId":"p1"}']],
  [{ projectId: 'p1', id: ['a', 'b'] }, ['get:{"id":"a","projectId":"p1"}', 'get:{"id":"b","projectId":"p1"}']],
  [{ projectId: 'p1', title: 'T', id: undefined }, ['list:{"projectId":"p1"}']],
])('a query on %j is answered by %j', (where, expected) => {
  expect(ids(where)).toEqual(expected)
})

test.each<[Where, string]>([
  [{ id: 'c1', title: 'T' }, 'id, title'],
  [{}, 'nothing'],
])('no read answers a query on %j', (where, fields) => {
  expect(() => ids(where)).toThrow(`card.Card: no read matches a query on ${fields}; list one in reads`)
})

test('a field that the input’s schema doesn’t ask for may be left out, and else is needed', () => {
  const reads = { list: { projectId: 'projectId', limit: 'limit' }, unknown: { title: 'title', id: 'id' } }
  const read = (where: Where) => readsForQuery('card.Card', readPlans(card, reads), where).map(({ input }) => input)
  expect(read({ projectId: 'p1' })).toEqual([{ projectId: 'p1' }])
  expect(read({ title: 'T', id: 'c1' })).toEqual([{ title: 'T', id: 'c1' }])
  expect(() => read({ title: 'T' })).toThrow('no read matches')
})
