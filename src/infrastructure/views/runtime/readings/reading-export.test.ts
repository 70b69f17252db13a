import { expect, test } from 'vitest'
import type { ReadingState } from '../reading.ts'
import { exportReading } from './reading-export.ts'

const read = (data: unknown): ReadingState => ({ loading: false, value: { checkedAt: 1, data } })
const exported = (data: unknown) => JSON.parse(exportReading('', read(data)).text)

test('leaves out what serves only the next edit, and says whether there is more', () => {
  expect(exported({ rows: [1], etag: 'a', cursor: null })).toMatchObject({ data: { rows: [1] }, moreAvailable: false })
  expect(exported({ rows: [1], etag: 'a' }).data).toEqual({ rows: [1] })
  expect(exported({ rows: [1] })).not.toHaveProperty('moreAvailable')
  expect(exported([{ etag: 'a' }]).data).toEqual([{ etag: 'a' }])
})

test.each([
  ['Latest / finds', 'reading-Latest-finds-snapshot.json'],
  ['', 'reading-data-snapshot.json'],
])('names the file after "%s"', (label, name) => expect(exportReading(label, read({})).filename).toBe(name))

test.each<[string, ReadingState | undefined]>([
  ['Load or refresh this reading', undefined],
  ['Load or refresh this reading', { ...read({}), error: 'Gone.' }],
  ['This reading is too large', read('x'.repeat(8_000_000))],
])('refuses: %s', (message, state) => expect(() => exportReading('a', state)).toThrow(message))
