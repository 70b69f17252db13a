import { expect, test, vi } from 'vitest'
import type { Row } from '#core/records-spec.ts'
import { change } from './open-changes.ts'
import type { RowSource } from './row-query.ts'
import { createRows, type Rows } from './rows.ts'

const idle: RowSource = { load: () => {}, unload: () => {}, reset: () => {} }
const createCards = (source = idle) => createRows('card.Card', 'id', () => source)
const put = (rows: Rows, ...cards: Row[]) => rows.write(cards.map(row => ({ key: String(row.id), row })))
const edit = (rows: Rows, fields: Row) => change(() => rows.update('c1', draft => void Object.assign(draft, fields)))
const microtasks = () => new Promise(resolve => setTimeout(resolve))

test('open changes lie on top of the backend’s row, and each can be taken back alone', () => {
  const rows = createCards()
  put(rows, { id: 'c1', title: 'Old', tags: ['a'], dueAt: 'May' })

  const title = edit(rows, { title: 'Mine' })
  const tags = change(() => rows.update('c1', draft => void (draft.tags as string[]).push('b')))
  const due = edit(rows, { dueAt: undefined })
  put(rows, { id: 'c1', title: 'Theirs', tags: ['a'], dueAt: 'June', order: 2 })
  expect(rows.get('c1')).toEqual({ id: 'c1', title: 'Mine', tags: ['a', 'b'], order: 2 })

  title.drop()
  title.drop()
  expect(rows.get('c1')).toEqual({ id: 'c1', title: 'Theirs', tags: ['a', 'b'], order: 2 })
  tags.drop()
  due.drop()
  expect(rows.get('c1')).toEqual({ id: 'c1', title: 'Theirs', tags: ['a'], dueAt: 'June', order: 2 })
})

test('a stored change shows as soon as its row is there', () => {
  const before = createCards()
  put(before, { id: 'c1', title: 'Old', dueAt: 'May' })
  const stored = JSON.stringify(edit(before, { title: 'New', dueAt: undefined }).steps.map(step => step.change))

  const after = createCards()
  const restored = change(() => {
    for (const one of JSON.parse(stored)) after.apply(one)
  })
  expect(after.has('c1')).toBe(false)
  put(after, { id: 'c1', title: 'Old', dueAt: 'May' })
  expect(after.get('c1')).toEqual({ id: 'c1', title: 'New' })
  restored.drop()
  expect(after.get('c1')).toEqual({ id: 'c1', title: 'Old', dueAt: 'May' })
})

test('a change may insert and delete, and counts for nothing when it fails or changes nothing', () => {
  const rows = createCards()
  put(rows, { id: 'c1', title: 'One' })
  const both = change(() => {
    rows.delete('c1')
    rows.insert({ id: 'c2', title: 'Two' })
    expect([rows.has('c1'), rows.has('c2')]).toEqual([false, true])
  })
  // The backend's own row takes the place of the inserted one.
  put(rows, { id: 'c2', title: 'Two, confirmed' })
  expect(rows.get('c2')?.title).toBe('Two, confirmed')
  both.drop()
  expect([rows.has('c1'), rows.has('c2')]).toEqual([true, true])

  const fails = () =>
    change(() => {
      rows.delete('c1')
      throw new Error('no')
    })
  expect(fails).toThrow('no')
  expect(rows.has('c1')).toBe(true)
  expect(edit(rows, { title: 'One' }).steps).toEqual([])
  expect(() => rows.delete('c1')).toThrow('card.Card: rows can only be changed inside change()')
})

test('a query holds the rows that match, and hears only of them', () => {
  const rows = createCards()
  put(rows, { id: 'c1', projectId: 'p1', state: 'open' }, { id: 'c2', projectId: 'p2', state: 'open' })
  const query = rows.query({ projectId: 'p1', state: ['open', 'done'] })
  const heard = vi.fn()
  query.subscribe(heard)
  const ids = () => query.getSnapshot().data.map(row => row.id)
  expect(rows.query({ state: ['open', 'done'], projectId: 'p1' })).toBe(query)

  const snapshot = query.getSnapshot()
  put(rows, { id: 'c2', projectId: 'p2', state: 'done' }, { id: 'c3', projectId: 'p1', state: 'blocked' })
  expect(heard).not.toHaveBeenCalled()
  expect(query.getSnapshot()).toBe(snapshot)

  put(rows, { id: 'c2', projectId: 'p1', state: 'done' }, { id: 'c3', projectId: 'p1', state: 'done' })
  expect(heard).toHaveBeenCalledTimes(1)
  expect(ids()).toEqual(['c1', 'c2', 'c3'])
  const moved = edit(rows, { projectId: 'p2' })
  expect(ids()).toEqual(['c2', 'c3'])
  moved.drop()
  rows.write([{ key: 'c2' }])
  expect(ids()).toEqual(['c3', 'c1'])
  expect(rows.query({ id: 'c1' }).getSnapshot().data).toEqual([rows.get('c1')])
})

test('a followed query loads once, fails with its source, and recovers by itself or with a restart', async () => {
  const load = vi.fn<RowSource['load']>()
  const source = { load, unload: vi.fn(), reset: vi.fn() }
  const report = (number: number, reason?: Error) => load.mock.calls[number]?.[1](reason)
  const rows = createCards(source)
  const query = rows.query({ projectId: 'p1' })
  const status = () => query.getSnapshot().status

  // StrictMode subscribes twice.
  query.subscribe(() => {})()
  const stop = query.subscribe(() => {})
  await microtasks()
  expect(load).toHaveBeenCalledTimes(1)
  report(0, new Error('down'))
  expect(query.getSnapshot()).toEqual({ status: 'error', data: [], error: new Error('down') })
  report(0)
  expect(query.getSnapshot()).toEqual({ status: 'ready', data: [] })

  put(rows, { id: 'c1', projectId: 'p1' })
  rows.restart()
  expect(query.getSnapshot()).toEqual({ status: 'loading', data: [] })
  rows.restart()
  report(1, new Error('late'))
  expect(status()).toBe('loading')
  report(2)
  expect(status()).toBe('ready')

  stop()
  await microtasks()
  expect(source.unload).toHaveBeenCalledTimes(1)
})
