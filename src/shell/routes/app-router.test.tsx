import { createMemoryHistory, RouterContextProvider } from '@tanstack/react-router'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { persistence } from '#src/backend/backend.ts'
import { render } from '#src/lib/testing/render.tsx'
import { createAppRouter } from './app-router.tsx'
import { historyMode } from './history-mode.ts'
import { RouteErrorScreen } from './route-screens.tsx'

async function open(path: string, warmers = {}) {
  const router = createAppRouter({ history: createMemoryHistory({ initialEntries: [path] }), ...warmers })
  await router.load()
  return router
}

test.each([
  ['/', '/_workspace/'],
  ['/channels/dms', '/_workspace/channels/dms/'],
  ['/channels/dms/d1', '/_workspace/channels/dms/$dmId'],
  ['/channels/s1', '/_workspace/channels/$sid/'],
  ['/channels/s1/cards', '/_workspace/channels/$sid/cards'],
  ['/channels/s1/changes', '/_workspace/channels/$sid/changes'],
  ['/channels/s1/health', '/_workspace/channels/$sid/health'],
  ['/channels/s1/c1', '/_workspace/channels/$sid/$cid'],
  ['/nowhere/at/all', '/_workspace/$'],
  ['/invite/K7P2QX', '/invite/$code'],
  ['/modules/projects/p1/board', '/modules/projects/$id/board'],
  ['/ops/money', '/ops/$section'],
])('%s leads to %s', async (path, route) => {
  const router = await open(path)
  expect(router.state.matches.at(-1)?.routeId).toBe(route)
})

test('an address keeps what it must, drops what doesn’t fit and hides what is usual', async () => {
  const router = await open('/channels/s1/c1?ff=health&tab=none&message=12')
  expect(router.state.matches.at(-1)?.search).toEqual({ ff: 'health', tab: 'overview', message: '12' })
  await router.navigate({ to: '/channels/$sid/$cid', params: { sid: 's1', cid: 'c2' }, search: { tab: 'overview' } })
  expect(router.state.location.href).toBe('/channels/s1/c2?ff=health')
  await router.navigate({ to: '/channels/$sid/changes', params: { sid: 's1' }, search: { fromHealth: true } })
  expect(router.state.location.href).toBe('/channels/s1/changes?fromHealth=true&ff=health')
})

test('an agent leads nobody away who is writing', async () => {
  const router = await open('/channels/s1/c1')
  const go = () => void router.navigate({ to: '/channels/$sid/$cid', params: { sid: 's1', cid: 'c2' } })
  render(
    <>
      <input aria-label="Message" />
      <ButtonRoot onClick={go}>design</ButtonRoot>
    </>,
  )
  const press = () => createAgent().act({ steps: [{ ref: 'design', action: 'press' }] })
  const field = document.querySelector('input') as HTMLElement
  await userEvent.type(field, 'Tea at')
  expect((await press()).error?.message).toContain('the person, who is writing there right now')
  expect(router.state.location.pathname).toBe('/channels/s1/c1')
  await userEvent.tab()
  expect(await press()).toMatchObject({ ok: true })
  expect(router.state.location.pathname).toBe('/channels/s1/c2')
})

test('a screen that failed comes back without what was stored', async () => {
  await persistence.setView('card.list', null)
  const reset = vi.fn()
  render(
    <RouterContextProvider router={await open('/')}>
      <RouteErrorScreen reset={reset} />
    </RouterContextProvider>,
  )
  await page.getByRole('button', { name: 'Reload' }).click()
  await vi.waitFor(() => expect(reset).toHaveBeenCalled())
  expect(await persistence.getView('card.list')).toBeUndefined()
})

test('a place is warmed when somebody is about to go there, and nobody waits for it', async () => {
  const warmChannel = vi.fn(() => new Promise<void>(() => {}))
  const router = await open('/', { warmChannel })
  await router.preloadRoute({ to: '/channels/$sid/$cid', params: { sid: 's1', cid: 'c1' } })
  expect(warmChannel.mock.calls).toEqual([['s1', 'c1']])
  await router.navigate({ to: '/channels/$sid/$cid', params: { sid: 's1', cid: 'c1' } })
  expect(router.state.location.pathname).toBe('/channels/s1/c1')
})

test.each([
  ['https:', '/web/channels/dms', { mode: 'browser', basepath: '/web' }],
  ['https:', '/website', { mode: 'hash' }],
  ['app:', '/web', { mode: 'hash' }],
])('a page at %s%s has this history', (protocol, pathname, mode) =>
  expect(historyMode({ protocol, pathname })).toEqual(mode),
)
