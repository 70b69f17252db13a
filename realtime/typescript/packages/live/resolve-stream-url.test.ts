import { afterEach, expect, test, vi } from 'vitest'
import { resolveStreamUrl } from './resolve-stream-url.ts'

afterEach(() => vi.unstubAllGlobals())

test.each([
  { base: 'https://host/api/', url: 'https://host/api/streams/a' },
  { base: () => 'HTTP://host', url: 'HTTP://host/streams/a' },
  { base: '', origin: 'https://page', url: 'https://page/streams/a' },
  { base: '/api', origin: 'app://app', url: 'app://app/api/streams/a' },
  { base: '', origin: 'null', url: '/streams/a' },
  { base: '', url: '/streams/a' },
])('$base on a page of $origin gives $url', ({ base, origin, url }) => {
  if (origin) vi.stubGlobal('location', { origin })
  expect(resolveStreamUrl(base, '/streams/a')).toBe(url)
})
