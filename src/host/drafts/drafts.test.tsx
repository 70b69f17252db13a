import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { bindPreferences, defaultPreferences, type Preferences } from '../preferences/preferences.ts'
import { flushDrafts, getDraft, setDraft, subscribeDrafts } from './drafts.ts'

let me = 'ana'
vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => me }))

const save = vi.fn<(patch: Partial<Preferences>) => void>()
let store: (stored: Preferences) => void
bindPreferences({
  save,
  watch(listener) {
    store = listener
    return () => {}
  },
})

beforeEach(() => {
  me = 'ana'
  store(defaultPreferences)
  vi.useFakeTimers()
})
afterEach(() => {
  flushDrafts()
  save.mockClear()
  vi.useRealTimers()
})

test('a draft is saved once, when the typing rests', () => {
  const listener = vi.fn()
  const stop = subscribeDrafts(listener)
  for (const text of ['a', 'ab', 'ab ']) {
    setDraft('c1', text)
    setDraft('c1', text)
    vi.advanceTimersByTime(599)
  }
  expect([getDraft('c1'), listener.mock.calls.length, save.mock.calls.length]).toEqual(['ab ', 3, 0])
  vi.advanceTimersByTime(1)
  expect(save.mock.calls).toEqual([[{ drafts: { 'ana:c1': 'ab ' } }]])
  expect(listener).toHaveBeenCalledTimes(3)
  stop()

  setDraft('c1', '   ')
  expect(getDraft('c1')).toBe('')
  window.dispatchEvent(new PageTransitionEvent('pagehide'))
  expect(save.mock.lastCall).toEqual([{ drafts: {} }])
  vi.runAllTimers()
  flushDrafts()
  expect([save.mock.calls.length, listener.mock.calls.length]).toEqual([2, 3])
})

test('windows keep each other’s drafts, and people their own', () => {
  const listener = vi.fn()
  const stop = subscribeDrafts(listener)
  setDraft('c1', 'Mine')
  store({ ...defaultPreferences, drafts: { 'ana:c1': 'Old', 'ana:c2': 'Another window’s' } })
  expect([getDraft('c1'), getDraft('c2'), listener.mock.calls.length]).toEqual(['Mine', 'Another window’s', 2])
  store({ ...defaultPreferences, theme: 'dark', drafts: { 'ana:c1': 'Old', 'ana:c2': 'Another window’s' } })
  expect(listener).toHaveBeenCalledTimes(2)
  flushDrafts()
  expect(save.mock.lastCall).toEqual([{ drafts: { 'ana:c1': 'Mine', 'ana:c2': 'Another window’s' } }])
  me = 'ben'
  expect(getDraft('c1')).toBe('')
  stop()
})
