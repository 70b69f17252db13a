import { expect, test } from 'vitest'
import { createGivenRows } from './given-rows.ts'
import type { Read } from './read-matching.ts'

const binding = { key: 'id', reads: { list: { projectId: 'projectId' }, get: { id: 'id' } } }
const list: Read = { command: 'list', input: { projectId: 'p1', limit: 50 }, known: {}, id: 'list' }
const get: Read = { command: 'get', input: { id: 'a' }, known: {}, id: 'get' }
const cards = (...ids: string[]) => ids.map(id => ({ id, projectId: 'p1' }))

/** What outlasts a restart. */
function storedKeys() {
  const values = new Map<string, unknown>()
  return {
    getMeta: async (key: string) => ({ key, value: values.get(key), updatedAt: 0 }),
    setMeta: async (key: string, value: unknown) => void values.set(key, value),
  }
}

test.each([
  { what: 'a row that the read gave before', before: cards('a', 'b'), now: cards('b'), gone: ['a'] },
  { what: 'nothing that the read never gave', before: [], now: cards('b'), gone: [] },
  { what: 'no row that another read holds', before: cards('a', 'b'), now: [], other: cards('a'), gone: ['b'] },
])('an answer takes away $what, also after a restart', async ({ before, now, other, gone }) => {
  const store = storedKeys()
  createGivenRows('card.Card', binding, store).answered(list, before, 1, [list])

  const after = createGivenRows('card.Card', binding, store)
  await after.load(list)
  if (other) after.answered(get, other, 1, [get])
  expect(after.answered(list, now, 2, [list, get])).toEqual(gone)
})

test('what came as an event counts as given by the reads that it fits', () => {
  const given = createGivenRows('card.Card', binding)
  given.answered(list, cards('a'), 1, [list])
  given.came([...cards('b'), { id: 'c', projectId: 'p2' }], [list])
  expect(given.answered(list, cards('a'), 2, [list])).toEqual(['b'])
  expect(given.answered(get, undefined, 3, [get])).toEqual(['a'])
  expect(given.answered(list, [], 1, [list])).toEqual([]) // overtaken
})
