import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { projectLocationKey } from '#src/navigation/project-location.ts'
import { bindPreferences, defaultPreferences, type Preferences } from './preferences/preferences.ts'
import { flushDrafts, getRemembered, remember } from './remembered.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'ana' }))

const save = vi.fn<(patch: Partial<Preferences>) => void>()
const savedDrafts = () => save.mock.calls.map(([{ drafts }]) => drafts)

beforeEach(() => {
  vi.useFakeTimers()
  save.mockClear()
  bindPreferences({
    save,
    watch(listener) {
      listener({ ...defaultPreferences, drafts: { 'ben#tabs': 'cards', 'ana#tabs': 'board' } })
      return () => {}
    },
  })
})
afterEach(() => void vi.useRealTimers())

test('many changes give one save, 600 ms after the last, which leaves out what is empty', () => {
  for (let count = 0; count < 10; count++) {
    vi.advanceTimersByTime(500)
    remember('place', `${count}`)
  }
  remember('tabs', '  ')
  expect([getRemembered('place'), getRemembered('tabs')]).toEqual(['9', ''])
  vi.advanceTimersByTime(599)
  expect(savedDrafts()).toEqual([])
  vi.advanceTimersByTime(1)
  flushDrafts()
  expect(savedDrafts()).toEqual([{ 'ben#tabs': 'cards', 'ana#place': '9' }])
})

test('where somebody stands in a project is stored under the key that names them', () => {
  const key = projectLocationKey('ana', 'p1', 'tab')
  remember(key, 'cards')
  flushDrafts()
  expect(savedDrafts()[0]).toHaveProperty([key], 'cards')
})
