import { expect, test, vi } from 'vitest'
import { z } from '#core/zod.ts'
import type { HostAdapter } from './host-adapter.ts'
import { registerHost } from './host.ts'
import { keptValues } from './kept-values.ts'
import { defaultPreferences, type Preferences } from './preferences/preferences.ts'

test('what a killed application had stored last is there again, from the main process', () => {
  vi.useFakeTimers()
  localStorage.setItem('note:a', '"Begun"')
  localStorage.setItem('note:b', '"Sent since"')
  const notes = keptValues('note:', z.string())
  const save = vi.fn()
  const drafts = { 'saved-at': '1', '#note:a': '"Begun and ended"', 'ana#tabs': 'cards' }
  const watch = (tell: (stored: Preferences) => void) => {
    tell({ ...defaultPreferences, drafts })
    return () => {}
  }
  registerHost({ prefs: { save, watch } } as unknown as HostAdapter)
  expect([notes.all(), localStorage.getItem('note:b')]).toEqual([['Begun and ended'], null])

  for (const text of ['O', 'On', 'One']) {
    notes.set('c', text)
    vi.advanceTimersByTime(300)
  }
  notes.set('a', undefined)
  vi.advanceTimersByTime(600)
  const saved = save.mock.calls.map(([patch]) => ({ ...patch.drafts, 'saved-at': '' }))
  expect(saved).toEqual([
    { ...drafts, 'saved-at': '', '#note:c': '"On"' },
    { 'saved-at': '', 'ana#tabs': 'cards', '#note:c': '"One"' },
  ])
  vi.useRealTimers()
})
