import { expect, test } from 'vitest'
import { loadSnapshot, saveSnapshot } from './json-stream-snapshots.ts'

test('without a keeper, snapshots have a database of their own', async () => {
  expect(await loadSnapshot('k', undefined, indexedDB)).toBeUndefined()
  await saveSnapshot({ key: 'k', offset: '3', state: new Date(5) }, undefined, indexedDB)
  await saveSnapshot({ key: 'k', offset: '4', state: () => 'not storable' }, undefined, indexedDB)
  expect(await loadSnapshot('k', undefined, indexedDB)).toEqual({ key: 'k', offset: '3', state: new Date(5) })
})

test('a database that cannot be opened counts as none', async () => {
  const deny = () => {
    throw new Error('denied')
  }
  const broken: IDBFactory = Object.create(indexedDB, { open: { value: deny } })
  await saveSnapshot({ key: 'k', offset: '3', state: 1 }, undefined, broken)
  expect(await loadSnapshot('k', undefined, broken)).toBeUndefined()
})
