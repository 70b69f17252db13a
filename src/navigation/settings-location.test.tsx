import { useEffect } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import {
  attachSettingsRouter,
  closeSettings,
  openSettings,
  useSettingsLocation,
  type SettingsLocation,
} from './settings-location.ts'

let place: SettingsLocation | undefined
function Place() {
  const current = useSettingsLocation()
  useEffect(() => {
    place = current
  })
  return null
}

/** A router that goes at once where it is led. */
function fakeRouter(search: Readonly<Record<string, unknown>>) {
  const listeners = new Set<() => void>()
  const router = {
    state: { location: { search } },
    navigate({ search: change }: { search: (previous: typeof search) => typeof search }) {
      router.state = { location: { search: change(router.state.location.search) } }
    },
    subscribe: vi.fn((_event: string, listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    }),
    tell: () => listeners.forEach(listener => listener()),
  }
  return router
}

afterEach(() => {
  attachSettingsRouter(undefined)
  closeSettings()
})

test('the place stands in the address beside what else is there', async () => {
  render(<Place />)
  openSettings('keybinds')
  await expect.poll(() => place).toEqual({ page: 'shortcuts' })

  const router = fakeRouter({ tab: 'board' })
  attachSettingsRouter(router)
  await expect.poll(() => place).toBeUndefined()
  openSettings('voice', 'voice-input')
  expect(router.state.location.search).toEqual({ tab: 'board', settings: 'voice', settingsAnchor: 'voice-input' })
  await expect.poll(() => place).toEqual({ page: 'voice', anchor: 'voice-input' })

  const before = place
  router.tell()
  await Promise.resolve()
  expect(place).toBe(before)
  openSettings()
  await expect.poll(() => place).toEqual({ page: 'profile' })
  closeSettings()
  await expect.poll(() => place).toBeUndefined()
})

test.each([
  [{ settings: 'account' }, { page: 'profile' }],
  [{ settings: 'constructor' }, { page: 'constructor' }],
  [{ settings: '' }, undefined],
  [{ settings: 'voice', settingsAnchor: '' }, undefined],
  [{ settingsAnchor: 'voice-input' }, undefined],
])('the address %j leads to %j', async (search, expected) => {
  attachSettingsRouter(fakeRouter(search))
  render(<Place />)
  expect(place).toEqual(expected)
})
