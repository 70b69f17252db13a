import { expect, test } from 'vitest'
import { createFlushQueue, queueFlush, runFlush } from './flush-queue.ts'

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

test('an item that fails does not keep the others from their turn', () => {
  const done: string[] = []
  const queue = createFlushQueue<string>(item => {
    if (item === 'broken') throw new Error(item)
    done.push(item)
  })
  for (const item of ['first', 'broken', 'last']) queue(item)
  expect(runFlush).toThrow('broken')
  runFlush()
  expect(done).toEqual(['first', 'last'])
})
