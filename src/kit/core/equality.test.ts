import { expect, test } from 'vitest'
import { deepEqualValues } from './equality.ts'
import { queueFlush } from './flush-queue.ts'

const loop = () => {
  const list: unknown[] = []
  list.push(list)
  return list
}

test.each([
  ['lists that hold themselves', loop(), loop(), true],
  ['a key more, without a value', { a: 1 }, { a: 1, b: undefined }, false],
  ['the same keys under other names', { a: undefined }, { b: undefined }, false],
  ['nested values', { a: [{ b: Number.NaN }] }, { a: [{ b: Number.NaN }] }, true],
  ['objects that aren’t plain', new Date(0), new Date(0), false],
  ['a list and an object', [], {}, false],
])('%s', (_, a, b, expected) => {
  expect(deepEqualValues(a, b)).toBe(expected)
})

test('queued work runs once at the end of the turn, with what it adds, also after a failure', async () => {
  const log: string[] = []
  const first = () => {
    log.push('first')
    queueFlush(() => log.push('added'))
  }
  const failure = new Promise(fail => process.once('uncaughtException', fail))
  queueFlush(first)
  queueFlush(first)
  queueFlush(() => {
    throw new Error('broken')
  })
  queueFlush(() => log.push('last'))
  expect(log).toEqual([])
  expect(await failure).toMatchObject({ message: 'broken' })
  await Promise.resolve()
  expect(log).toEqual(['first', 'last', 'added'])
})
