import { appendFileSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { changesOf } from './change.ts'
import { openStore } from './store.ts'

let folder: string
let file: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'))
  file = join(folder, 'data.jsonl')
})
afterEach(() => rmSync(folder, { recursive: true }))

test('what was changed is there after a start, what a crash cut off is not', () => {
  const store = openStore(file)
  store.change(() => {
    store.table('people').put('ann', { age: 40 })
    store.table('people').put('bo', { age: 41 })
    store.append('/streams/user/ann', 'hello')
  })
  store.change(() => store.table('people').remove('bo'))
  store.close()
  appendFileSync(file, '[["row","people","cy",{"age":4')

  const again = openStore(file)
  expect([...again.table('people').entries()]).toEqual([['ann', { age: 40 }]])
  expect(again.stream('/streams/user/ann')).toEqual({ first: 0, items: ['hello'] })
  expect(again.epoch).toBe(store.epoch)
  again.close()
})

test('a change that fails leaves nothing behind and tells nobody', () => {
  const store = openStore(file)
  const people = store.table<string>('people')
  store.change(() => people.put('ann', 'first'))
  const told = vi.fn()
  store.onWrite('/streams/user/ann', told)

  const failing = () =>
    store.change(() => {
      people.put('ann', 'second')
      people.put('bo', 'new')
      store.append('/streams/user/ann', 'hello')
      throw new Error('no')
    })
  expect(failing).toThrow('no')
  expect([...people.entries()]).toEqual([['ann', 'first']])
  expect(store.stream('/streams/user/ann').items).toEqual([])
  expect(told).not.toHaveBeenCalled()

  store.change(() => store.append('/streams/user/ann', 'hello'))
  expect(told).toHaveBeenCalledOnce()
  store.close()
})

test('a start drops the oldest items, and positions stay true', () => {
  const store = openStore(file)
  store.change(() => {
    for (let item = 0; item < 1200; item++) store.append('/streams/user/ann', item)
  })
  store.close()
  for (const _ of [1, 2]) {
    const again = openStore(file)
    expect(again.stream('/streams/user/ann').first).toBe(200)
    expect(again.stream('/streams/user/ann').items[0]).toBe(200)
    again.close()
  }
})

// Windows lets nobody replace an open file.
test.skipIf(process.platform === 'win32')('a file that grows is shortened, and loses nothing meanwhile', async () => {
  const store = openStore(file)
  const people = store.table('people')
  const long = 'é'.repeat(1 << 19)
  let at = 0
  const write = () =>
    store.change(() => {
      people.put('ann', { at: ++at, long })
      people.put(`guest ${at}`, at)
      store.append('/streams/user/ann', at)
    })
  let largest = 0
  while (statSync(file).size >= largest) {
    largest = statSync(file).size
    write()
    await new Promise(setImmediate)
  }
  expect(largest).toBeLessThan(50 << 20)
  write()
  store.close()

  const again = openStore(file)
  expect(again.table('people').get('ann')).toEqual({ at, long })
  expect([...again.table('people').values()].slice(1)).toEqual(Array.from({ length: at }, (_, index) => index + 1))
  expect(again.stream('/streams/user/ann').items).toEqual(Array.from({ length: at }, (_, index) => index + 1))
  again.close()
})

test('long texts are read again, however many stand in a line', () => {
  const rows = ['a', 'b', 'c', 'd'].map(
    key => [key, { text: `"]\\${'é'.repeat(9 << 20)}`, inside: [[['row', key]]] }] as const,
  )
  const line = JSON.stringify(rows.map(([key, row]) => ['row', 'texts', key, row]))
  writeFileSync(file, `{"epoch":"e","first":{}}\n${line}\n`)
  for (const _ of [1, 2]) {
    const store = openStore(file)
    expect([...store.table('texts').entries()]).toEqual(rows)
    store.close()
    const lengths = readFileSync(file, 'utf8')
      .split('\n', 6)
      .map(({ length }) => length)
    expect(Math.max(...lengths), 'each stands alone').toBeLessThan(10 << 20)
  }
})

test('time goes on between two starts, whatever the clock says', () => {
  const write = () => {
    const store = openStore(file)
    const now = changesOf(store)(change => {
      change.store.table('people').put('ann', change.now)
      return change.now
    })
    store.close()
    return now
  }
  const first = write()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 })
  const second = write()
  vi.useRealTimers()
  expect(second > first).toBe(true)
})
