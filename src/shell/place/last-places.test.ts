import { beforeEach, expect, test, vi } from 'vitest'

const KEY = 'zul:last-place:v1:ann'
let person = 'ann'
vi.mock(import('#src/backend/backend.ts'), () => ({ currentProfileId: () => person }))

const stored = new Map<string, string>()
beforeEach(() => {
  vi.resetModules()
  stored.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  return () => vi.unstubAllGlobals()
})

/** As after a start of the page. */
const start = () => import('./last-places.ts')

test('a server opens where it was left, also after a restart', async () => {
  const { rememberLastPlace, forgetLastPlace, lastPlaceRoute } = await start()
  rememberLastPlace('s1', 'general')
  rememberLastPlace('s2', 'health')
  rememberLastPlace('dms', 'd1')
  vi.resetModules()
  const later = await start()
  expect(['s1', 's2', 's3', 'dms'].map(id => later.lastPlaceRoute(id).to)).toEqual([
    '/channels/$sid/$cid',
    '/channels/$sid/health',
    '/channels/$sid',
    '/channels/dms',
  ])
  forgetLastPlace('s1')
  expect(lastPlaceRoute('s1').to).toBe('/channels/$sid')
})

test('nobody is led through the places of who was signed in before', async () => {
  const { rememberLastPlace, lastPlaceOf } = await start()
  rememberLastPlace('s1', 'hiring')
  person = 'bo'
  expect(lastPlaceOf('s1')).toBe(undefined)
  rememberLastPlace('s1', 'general')
  person = 'ann'
  expect(lastPlaceOf('s1')).toBe('hiring')
})

test('the server that changed longest ago is forgotten first', async () => {
  const { rememberLastPlace, lastPlaceOf } = await start()
  for (let server = 0; server < 64; server++) rememberLastPlace(`s${server}`, 'a')
  rememberLastPlace('s0', 'a') // unchanged
  rememberLastPlace('s1', 'b')
  rememberLastPlace('new', 'a')
  expect([lastPlaceOf('s0'), lastPlaceOf('s1'), lastPlaceOf('s2')]).toEqual([undefined, 'b', 'a'])
  expect(Object.keys(JSON.parse(stored.get(KEY) ?? '')).length).toBe(64)
})

test('what somebody else has stored counts as nothing', async () => {
  stored.set(KEY, '{"s1":3}')
  expect((await start()).lastPlaceOf('s1')).toBeUndefined()
})
