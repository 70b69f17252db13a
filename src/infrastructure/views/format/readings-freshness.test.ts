import { expect, test } from 'vitest'
import type { ReadingState } from '../runtime/reading.ts'
import { readingsFreshness } from './readings-freshness.ts'
import type { ViewSource } from './view-sources.ts'

const source = (id: string): ViewSource => ({ id, nodeId: 'db', operation: 'inspect', input: {} })
const read = (checkedAt: number, more: Partial<ReadingState> = {}): ReadingState => ({
  value: { checkedAt, data: {} },
  loading: false,
  ...more,
})
const failed: ReadingState = { loading: false, error: 'Gone.' }

test.each<[Record<string, ReadingState>, string, number?]>([
  [{}, 'Loading…'],
  [{ a: read(20), b: read(10) }, 'Updated', 10],
  [{ a: failed, b: failed }, 'Couldn’t load data'],
  [{ a: read(20, { error: 'Gone.' }), b: read(10) }, 'Refresh failed · Showing earlier data from', 10],
  [{ a: read(20, { loading: true }), b: failed }, 'Refreshing… · Some data is unavailable · Data from', 20],
  [
    { a: read(20, { error: 'No.', errorKind: 'projection' }), b: failed },
    'Some data couldn’t be displayed · Data from',
    20,
  ],
])('%j: %s', (readings, text, checkedAt) => {
  expect(readingsFreshness([source('a'), source('b')], readings)).toEqual({ text, ...(checkedAt && { checkedAt }) })
})

test('says nothing of what nobody has asked for', () => {
  expect(readingsFreshness([{ ...source('a'), load: 'on-demand' }], {})).toBeUndefined()
})
