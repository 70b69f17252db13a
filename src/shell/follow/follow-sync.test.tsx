import { RouterContextProvider } from '@tanstack/react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { applyFollow } from '#src/agent/following/applying.ts'
import { followHost } from '#src/agent/following/follow-host.ts'
import { followingState } from '#src/agent/following/follow-stores.ts'
import {
  bindPreferences,
  defaultPreferences,
  getPreferences,
  patchPreferences,
} from '#src/host/preferences/preferences.ts'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { getPanes } from '../workspace/panes.ts'
import { FollowSync } from './follow-sync.tsx'

class DeafSocket extends EventTarget {
  close() {}
}

const save = vi.fn()
beforeEach(() => {
  vi.stubGlobal('WebSocket', DeafSocket)
  bindPreferences({ watch: () => () => {}, save })
  patchPreferences({ ...defaultPreferences, panelWidths: { navigation: 300 }, showMembers: true })
})
afterEach(() => {
  followingState.set(null)
  vi.unstubAllGlobals()
})

const live = { target: 'user:mara', kind: 'user', id: 'mara', name: 'Mara', status: 'live', drifted: false } as const

function open() {
  const router = routerAt('/channels/s1/c1')
  const panes = {
    pinsFor: null,
    setPinsFor: vi.fn(),
    threadsFor: 'c1',
    setThreadsFor: vi.fn(),
    dialog: null,
    setDialog: vi.fn(),
  }
  render(
    // A router without screens is no application's router.
    <RouterContextProvider router={router as never}>
      <FollowSync meId="me" {...panes} />
    </RouterContextProvider>,
  )
  const host = followHost()
  if (!host) throw new Error('Nobody can tell where the page is.')
  return { router, panes, host }
}

test('a leader’s layout shows, is never stored, and leaves with them', () => {
  const { host, panes } = open()
  const own = host.getLayout()
  expect(own).toMatchObject({ showMembers: true, panelWidths: { navigation: 300 }, threadsFor: 'c1' })
  const dialog = { kind: 'createChannel' } as const
  host.applyLayout({ navigationOpen: false, panelWidths: { side: 500 }, threadsFor: null, dialog })
  expect(panes.setDialog).toHaveBeenLastCalledWith(dialog)
  expect(getPreferences()).toMatchObject({ showMembers: true, panelWidths: { navigation: 300, side: 500 } })
  expect(getPanes()).toMatchObject({ navigationOpen: false })
  expect(panes.setThreadsFor).toHaveBeenLastCalledWith(null)
  expect(panes.setPinsFor).not.toHaveBeenCalled()
  host.restoreLayout(own)
  expect(getPreferences().panelWidths).toEqual({ navigation: 300 })
  expect(getPanes()).toMatchObject({ navigationOpen: true })
  expect(panes.setDialog).toHaveBeenLastCalledWith(null)
  expect(save).not.toHaveBeenCalled()
})

test('nobody is led where leaders share nothing', async () => {
  const { host, router } = open()
  for (const path of ['/invite/abc', '/channels/s1/c2?settings=profile']) {
    host.navigate(path)
  }
  host.navigate('/channels/s1/c3?ff=health')
  await expect.poll(() => router.state.location.href).toBe('/channels/s1/c3')
  expect(router.history.length).toBe(2)
})

test('who moves away by themselves has drifted, but not who is led', () => {
  open()
  followingState.set(live)
  applyFollow(() => patchPreferences({ showMembers: false }), 0)
  expect(followingState.get()).toBe(live)
  patchPreferences({ showMembers: true })
  expect(followingState.get()).toMatchObject({ drifted: true })
})

test('a page that scrolls by itself hasn’t been moved, one that is scrolled by hand has', async () => {
  open()
  const { host } = render(
    <div style={{ height: 50, overflow: 'auto' }}>
      <div style={{ height: 500 }} />
    </div>,
  )
  followingState.set(live)
  const log = host.firstElementChild
  if (!log) throw new Error('There is nothing to scroll.')
  const scrolled = async (by: number) => {
    const hasScrolled = new Promise(resolve => log.addEventListener('scroll', resolve, { once: true }))
    log.scrollTop += by
    await hasScrolled
  }
  await scrolled(50)
  expect(followingState.get()).toBe(live)
  log.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
  await scrolled(50)
  expect(followingState.get()).toMatchObject({ drifted: true })
})
