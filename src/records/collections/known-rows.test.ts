import { expect, test } from 'vitest'
import { createKnownRows } from './known-rows.ts'

const row = (version: unknown, title = 'T') => ({ id: 'c1', updatedAt: version, title })

test.each([
  ['an older version', row(6), row(5), false],
  ['the same row', row(6), row(6), false],
  ['another row of the same version', row(6), row(6, 'New'), true],
  ['a newer number', row(9), row(10), true],
  ['a smaller text', row('9'), row('10'), false],
])('%s', (_, known, next, isNews) => {
  const rows = createKnownRows({ key: 'id', version: 'updatedAt' })
  rows.accept([known])
  expect(rows.accept([next]).length > 0).toBe(isNews)
})

test('a removed row comes back with a newer version, or in an answer that was asked for later', () => {
  const rows = createKnownRows({ key: 'id', version: 'updatedAt' })
  const early = rows.ask()
  expect(rows.remove(['c1'])).toEqual([])
  expect(rows.accept([row(5)], early)).toEqual([])
  expect(rows.accept([row(5)])).toHaveLength(1)

  expect(rows.remove(['c1'])).toEqual(['c1'])
  expect(rows.accept([row(5)])).toEqual([])
  expect(rows.accept([row(6)], early)).toEqual([])
  expect(rows.accept([row(5)], rows.ask())).toHaveLength(1)
  rows.remove(['c1'])
  expect(rows.accept([row(6)])).toHaveLength(1)
  expect(rows.clear()).toEqual(['c1'])
})

test('a row that one answer lacks comes back with another, whichever was asked for first', () => {
  const rows = createKnownRows({ key: 'id', version: 'updatedAt' })
  rows.accept([row(5)])
  const asked = rows.ask()
  rows.accept([{ id: 'c2', updatedAt: 1 }])
  expect(rows.removeMissing(['c1', 'c2', 'c3'], asked)).toEqual(['c1'])
  expect(rows.accept([row(6)], asked)).toHaveLength(1)
})
