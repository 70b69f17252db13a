import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { GifAnswer, GifPage, GifProvider, GifProviderId } from './gif-provider.ts'
import { createGifSearch } from './gif-search.ts'

beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => void vi.useRealTimers())

const gif = (id: string) => ({ id, title: id, width: 2, height: 1, src: id, still: id })
const pageOf = (ids: string, more = false): GifAnswer<GifPage> => ({
  kind: 'ok',
  value: { items: Array.from(ids, gif), more },
})

/** A search whose providers answer what `next` holds, in turn. */
function openSearch() {
  const asked: string[] = []
  const next: (GifAnswer<GifPage> | Promise<GifAnswer<GifPage>>)[] = []
  const remember = vi.fn<(id: GifProviderId) => void>()
  const provider = (id: GifProviderId): GifProvider => {
    const answer = async (what: string) => {
      asked.push(`${id} ${what}`)
      return next.shift() ?? pageOf('a')
    }
    return {
      id,
      placeholder: id,
      search: (word, page) => answer(`${word} ${page}`),
      popular: page => answer(`popular ${page}`),
      play: async () => ({ kind: 'unreachable' }),
    }
  }
  const search = createGifSearch({ providers: [provider('klipy'), provider('giphy')], first: 'klipy', remember })
  const shown = () => {
    const { shown: now } = search.snapshot()
    return now.kind === 'ready' ? now.items.map(({ id }) => id).join('') : now.kind
  }
  return { search, asked, next, remember, shown }
}
const settle = () => vi.advanceTimersByTimeAsync(0)

test('only the word that somebody rests at is searched for', async () => {
  const { search, asked, shown, next } = openSearch()
  search.open()
  await settle()
  search.type('ca')
  await vi.advanceTimersByTimeAsync(300)
  search.type('cat ')
  expect([search.snapshot().word, shown()]).toEqual(['cat ', 'a'])
  next.push(pageOf('bc', true))
  await vi.advanceTimersByTimeAsync(350)
  expect([shown(), search.snapshot().popular]).toEqual(['bc', false])
  search.type(' ')
  search.more()
  expect(search.snapshot().popular).toBe(true)
  await settle()
  expect(asked).toEqual(['klipy popular 0', 'klipy cat 0', 'klipy popular 0'])
})

test('a late answer for an older word never shows', async () => {
  const { search, shown, next } = openSearch()
  let answerLate: ((answer: GifAnswer<GifPage>) => void) | undefined
  next.push(new Promise(resolve => (answerLate = resolve)), pageOf('new'))
  search.open()
  search.type('x')
  await vi.advanceTimersByTimeAsync(350)
  answerLate?.(pageOf('old'))
  await settle()
  expect(shown()).toBe('new')
})

test('further pages add what is new', async () => {
  const { search, asked, shown, next } = openSearch()
  next.push(pageOf('ab', true), pageOf('bca', true), pageOf('d'))
  search.open()
  await settle()
  search.more()
  search.more()
  expect(search.snapshot().shown).toMatchObject({ kind: 'ready', loadingMore: true })
  await settle()
  expect(shown()).toBe('abc')
  search.more()
  await settle()
  search.more()
  expect([shown(), asked.length]).toEqual(['abcd', 3])
  next.push(pageOf(''))
  search.retry()
  await settle()
  expect(shown()).toBe('empty')
})

test('a provider that has had enough is left alone until its time', async () => {
  const { search, asked, shown, next, remember } = openSearch()
  next.push({ kind: 'limit', backAt: 120_000 })
  search.open()
  await settle()
  search.retry()
  await settle()
  expect([search.snapshot().shown, asked.length]).toEqual([{ kind: 'limit', backAt: 120_000 }, 1])
  search.switchTo('giphy')
  search.switchTo('giphy')
  await settle()
  expect([shown(), search.snapshot().otherLimited, remember.mock.calls]).toEqual(['a', true, [['giphy']]])
  vi.setSystemTime(120_000)
  search.switchTo('klipy')
  await settle()
  expect([shown(), search.snapshot().otherLimited]).toEqual(['a', false])
})

test('without a time the person may try again', async () => {
  const { search, shown, next } = openSearch()
  next.push({ kind: 'limit' })
  search.open()
  await settle()
  search.type('')
  await settle()
  expect(shown()).toBe('limit')
  search.retry()
  await settle()
  expect(shown()).toBe('a')
})

test('a closed picker forgets its word and tells nobody', async () => {
  const { search, shown } = openSearch()
  const listener = vi.fn()
  search.type('cat')
  search.subscribe(listener)
  search.close()
  await vi.advanceTimersByTimeAsync(350)
  expect([search.snapshot().word, shown(), listener.mock.calls.length]).toEqual(['', 'loading', 0])
})
