import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { GifItem, GifProvider } from './gif-provider.ts'
import { gifProviders } from './gif-providers.ts'
import { gifServices, testGifSettings } from './testing/gif-services.ts'

const gifs = Array.from({ length: 30 }, (_, index) => ({ id: `cat-${index}`, title: `Cat ${index}` }))
let services: ReturnType<typeof gifServices>
let klipy: GifProvider
let giphy: GifProvider
beforeEach(() => {
  services = gifServices(gifs)
  vi.stubGlobal('fetch', services.fetch)
  vi.stubGlobal('localStorage', { getItem: () => 'me', setItem() {} })
  const [first, second] = gifProviders(testGifSettings)
  if (!first || !second) throw new Error('There are two providers.')
  klipy = first
  giphy = second
})
afterEach(() => void vi.unstubAllGlobals())

const found = async (answer: ReturnType<GifProvider['popular']>) => {
  const given = await answer
  return given.kind === 'ok' ? [given.value.items.length, given.value.more] : given
}

test('both services are asked for pages in their own way', async () => {
  const word = 'cat '.repeat(20)
  expect([await found(klipy.popular(0)), await found(klipy.popular(1))]).toEqual([
    [24, true],
    [6, false],
  ])
  expect([await found(giphy.search('cat', 0)), await found(giphy.popular(1))]).toEqual([
    [24, true],
    [6, false],
  ])
  await klipy.search(word, 0)
  await giphy.search(word, 0)
  const { giphyKey, klipyKey } = testGifSettings
  const blanks = (text: string) => text.replaceAll(' ', '+')
  expect(services.requests()).toEqual([
    `/api/v1/${klipyKey}/gifs/trending?page=1&per_page=24&customer_id=me&content_filter=off`,
    `/api/v1/${klipyKey}/gifs/trending?page=2&per_page=24&customer_id=me&content_filter=off`,
    `/v1/gifs/search?api_key=${giphyKey}&limit=24&offset=0&q=cat`,
    `/v1/gifs/trending?api_key=${giphyKey}&limit=24&offset=24`,
    `/api/v1/${klipyKey}/gifs/search?page=1&per_page=24&customer_id=me&content_filter=off&q=${blanks(word)}`,
    `/v1/gifs/search?api_key=${giphyKey}&limit=24&offset=0&q=${blanks(word.slice(0, 50))}`,
  ])
})

test('results that lack a picture are left out', async () => {
  const picture = { url: 'https://a.test/a.webp', width: '320', height: '200' }
  const whole = { slug: 'a', file: { sm: { gif: picture, jpg: picture }, md: { gif: picture } } }
  const data = [
    whole,
    { ...whole, slug: 'b', file: { sm: { gif: picture }, md: { gif: picture } } },
    'ad',
    { slug: 'c' },
  ]
  services.failOnce(() => Response.json({ data: { data } }))
  const item: GifItem = { id: 'a', title: '', width: 320, height: 200, src: picture.url, still: picture.url }
  expect(await klipy.search('a', 0)).toEqual({ kind: 'ok', value: { items: [item], more: false } })
})

test.each([
  { headers: { 'retry-after': '120' }, backAt: 1_000_000 + 120_000 },
  { headers: { 'retry-after': 'soon', 'x-ratelimit-reset': '2000000000' }, backAt: 2_000_000_000_000 },
  { headers: { 'x-ratelimit-reset': '2000000000123' }, backAt: 2_000_000_000_123 },
  { headers: { 'retry-after': '-1' }, backAt: undefined },
])('a service that has had enough is back at $backAt', async ({ headers, backAt }) => {
  vi.spyOn(Date, 'now').mockReturnValue(1_000_000)
  services.failOnce(() => new Response('', { status: 429, headers: headers as Record<string, string> }))
  expect(await giphy.popular(0)).toEqual({ kind: 'limit', ...(backAt && { backAt }) })
  vi.restoreAllMocks()
})

test('a service that is off, away or talks nonsense is unreachable; an abort is told', async () => {
  const nothing = { kind: 'unreachable' }
  const off = gifProviders({ ...testGifSettings, giphyKey: '', klipyKey: '' })
  for (const provider of off) {
    expect([await provider.search('a', 0), await provider.popular(0), await provider.play('a')]).toEqual(
      Array(3).fill(nothing),
    )
  }
  expect(services.requests()).toEqual([])
  for (const fault of [() => new Response('<p>'), () => Response.json([]), () => Response.error()]) {
    services.failOnce(fault)
    expect(await klipy.popular(0)).toEqual(nothing)
  }
  await expect(klipy.popular(0, AbortSignal.abort())).rejects.toThrow()
})

test('GIFs shown together are looked up together, and once', async () => {
  const media = { kind: 'ok', value: { src: expect.any(String), still: expect.any(String) } }
  const gone = { kind: 'ok', value: 'gone' }
  services.failOnce(() => Response.error())
  expect(await klipy.play('cat-1')).toEqual({ kind: 'unreachable' })
  expect(await Promise.all(['cat-1', 'lost', 'cat-1'].map(klipy.play))).toEqual([media, gone, media])
  expect([await klipy.play('cat-1'), await klipy.play('lost')]).toEqual([media, gone])
  // Else a sender could have others looked up, or another address asked.
  expect([await klipy.play('cat-2,cat-3'), await klipy.play('../x')]).toEqual([gone, gone])
  expect(services.requests().map(request => new URL(request, 'https://a.test').searchParams.get('slugs'))).toEqual([
    'cat-1',
    'cat-1,lost',
  ])
})

test('a GIPHY id is one step of the address', async () => {
  const loaded: string[] = []
  vi.stubGlobal(
    'Image',
    class {
      src = ''
      async decode() {
        loaded.push(this.src)
        if (this.src.includes('lost')) throw new Error('404')
      }
    },
  )
  expect(await giphy.play('a/../b?c')).toMatchObject({
    value: { src: expect.stringContaining('/media/a%2F..%2Fb%3Fc/giphy.gif') },
  })
  expect(await giphy.play('lost')).toEqual({ kind: 'ok', value: 'gone' })
  expect(await giphy.play('..')).toEqual({ kind: 'ok', value: 'gone' })
  expect(loaded).toHaveLength(2)
})
