import { RouterContextProvider } from '@tanstack/react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { appLinkHref } from './app-links.ts'
import { isPlainClick, navigateTo, routeIdsOf, useNavigateTo, usePathname } from './navigation.ts'
import { changeSearch, channelSearch, parseSearch } from './route-search.ts'
import { attachSettingsRouter } from './settings-location.ts'
import { routerAt } from './testing/router-at.ts'

afterEach(() => attachSettingsRouter(undefined))

test.each([
  ['/channels/s1?a=12', '/channels/s1?a=12'],
  ['channels/s1', '/channels/s1'],
  ['  ', '/'],
  ['quorvex://', '/'],
  ['quorvex:///', '/'],
  ['quorvex://channels/s1/c2/?message=m3#top', '/channels/s1/c2?message=m3'],
  ['quorvex:///evil.example/x', '/evil.example/x'],
  ['quorvex:///\\evil.example/x', '/evil.example/x'],
  ['quorvex://settings', '/start?settings=profile'],
  ['quorvex://settings/', '/start?settings=profile'],
  ['quorvex://settings/notifications?x=1', '/start?settings=notifications'],
  ['quorvex://ana:secret@channels/s1', '/start'],
  ['https://evil.example', '/start'],
  ['mailto:ana@example.org', '/start'],
  ['//evil.example/x', '/start'],
  ['/\\evil.example/x', '/start'],
])('from /start, %j leads to %s', async (href, expected) => {
  const router = routerAt('/start')
  attachSettingsRouter(router)
  navigateTo(router, href)
  await expect.poll(() => router.state.location.href).toBe(expected)
})

test('a component follows the path and may leave no step back', async () => {
  const router = routerAt('/a')
  function Place() {
    const go = useNavigateTo()
    return <button onClick={() => go('/c', { replace: true })}>{usePathname()}</button>
  }
  const { host } = render(
    <RouterContextProvider router={router}>
      <Place />
    </RouterContextProvider>,
  )
  navigateTo(router, '/b?x=1')
  await expect.poll(() => host.textContent).toBe('/b')
  host.querySelector('button')?.click()
  await expect.poll(() => host.textContent).toBe('/c')
  router.history.back()
  await expect.poll(() => router.history.location.pathname).toBe('/a')
})

test.each([
  ['/channels/s1/c2', { sid: 's1', cid: 'c2' }],
  ['/channels/s1/cards', { sid: 's1', cid: 'cards' }],
  ['/channels/dms', { sid: 'dms' }],
  ['/channels/s1/', { sid: 's1' }],
  ['/modules/threads/t1', {}],
  ['/', {}],
])('%s names %j', (pathname, ids) => expect(routeIdsOf(pathname)).toEqual(ids))

test('a copied link opens the web application', () => {
  const onBackend = vi.fn((path: string) => `https://backend.example${path}`)
  expect(appLinkHref('channels/s1/c2', { message: 'm 3', thread: '' }, onBackend)).toBe(
    'https://backend.example/web/channels/s1/c2?message=m+3',
  )
  expect(appLinkHref('/')).toBe('/web/')
  const before = location.href
  history.replaceState(null, '', '/web/somewhere')
  expect(appLinkHref('/', { a: 'b' }, onBackend)).toBe(`${location.origin}/web/?a=b`)
  history.replaceState(null, '', before)
})

test('what doesn’t fit in an address counts as absent', () => {
  expect(channelSearch.parse(parseSearch('?tab=board&card=12'))).toEqual({ card: '12' })
  expect(changeSearch.parse(parseSearch('?fromHealth=true'))).toEqual({ fromHealth: true })
  expect(changeSearch.parse({ fromHealth: 'maybe', change: 3 })).toEqual({})
})

test('only a plain click goes there at once', () => {
  const click = (options: MouseEventInit) => new MouseEvent('click', { cancelable: true, ...options })
  const taken = click({})
  taken.preventDefault()
  const others = [
    taken,
    click({ button: 1 }),
    ...['metaKey', 'ctrlKey', 'shiftKey', 'altKey'].map(key => click({ [key]: true })),
  ]
  expect([click({}), ...others].map(isPlainClick)).toEqual([true, ...others.map(() => false)])
})
