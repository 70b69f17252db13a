import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createSearchLoader, type SearchOptions } from './paged-search.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Request = { query: string; page: number; answer: (items: string[], hasMore?: boolean) => void; fail: () => void }

function search(options?: SearchOptions) {
  const requests: Request[] = []
  const loader = createSearchLoader<string>((query, { page }) => {
    return new Promise((resolve, reject) => {
      const answer = (items: string[], hasMore = false) => resolve({ items, hasMore })
      requests.push({ query, page, answer, fail: () => reject(new Error('offline')) })
    })
  }, options)
  const shown = () => {
    const { query, items, status, hasMore } = loader.getState()
    return [query, items.join(), status, hasMore]
  }
  return { loader, requests, shown, settle: () => vi.advanceTimersByTimeAsync(200) }
}

test('typing asks once, and a late answer for an older query changes nothing', async () => {
  const { loader, requests, shown, settle } = search()
  for (const query of ['a', 'an', 'ann']) loader.setQuery(query)
  await settle()
  loader.setQuery('anna')
  await settle()
  expect(requests.map(({ query }) => query)).toEqual(['ann', 'anna'])
  requests[1]?.answer(['Anna'])
  requests[0]?.answer(['Ann'])
  await settle()
  expect(shown()).toEqual(['anna', 'Anna', 'idle', false])
})

test('further pages are added once each', async () => {
  const { loader, requests, shown, settle } = search({ immediate: true })
  loader.loadMore()
  requests[0]?.answer(['a'], true)
  await settle()
  loader.loadMore()
  loader.loadMore()
  requests[1]?.answer(['b'])
  await settle()
  expect(requests.map(({ page }) => page)).toEqual([0, 1])
  expect(shown()).toEqual(['', 'a,b', 'idle', false])
  loader.loadMore()
  expect(requests).toHaveLength(2)
})

test('after a failed search nothing is added to what the last one found', async () => {
  const { loader, requests, shown, settle } = search({ immediate: true })
  requests[0]?.answer(['old'], true)
  await settle()
  loader.setQuery('new')
  await settle()
  requests[1]?.fail()
  await settle()
  expect(shown()).toEqual(['new', 'old', 'error', true])
  loader.loadMore()
  requests[2]?.answer(['new'])
  await settle()
  expect(shown()).toEqual(['new', 'new', 'idle', false])
})

test('a query that is too short empties the list, one that is being composed waits', async () => {
  const { loader, requests, shown, settle } = search({ minLength: 2 })
  loader.setQuery('ab')
  await settle()
  requests[0]?.answer(['ab'])
  loader.setQuery('abc', { composing: true })
  await settle()
  expect(shown()).toEqual(['ab', 'ab', 'idle', false])
  loader.setQuery(' a ')
  await settle()
  expect(requests).toHaveLength(1)
  expect(shown()).toEqual([' a ', '', 'idle', false])
})
