import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { announcePending } from '#kit/core/state/announce-pending.ts'
import { createStore } from '#kit/core/state/store.ts'
import { announce, prepareAnnouncers, tell } from './announcer.ts'

const region = (priority: string) => document.querySelector(`[aria-live=${priority}]`)
const spoken = (priority = 'polite') => region(priority)?.textContent

beforeEach(() => {
  vi.useFakeTimers()
  prepareAnnouncers(document)
})
afterEach(() => void vi.useRealTimers())

test('speaks the last of several texts, the same one again, and each priority by itself', () => {
  announce('one')
  vi.advanceTimersByTime(50)
  announce('two')
  announce('now', { priority: 'assertive' })
  vi.advanceTimersByTime(99)
  expect(spoken()).toBe('')
  vi.advanceTimersByTime(1)
  expect(spoken()).toBe('two')
  expect(spoken('assertive')).toBe('now')
  announce('two')
  expect(spoken()).toBe('')
  vi.advanceTimersByTime(100)
  expect(spoken()).toBe('two')

  region('polite')?.remove()
  announce('three')
  vi.advanceTimersByTime(100)
  expect(spoken()).toBe('three')
  vi.advanceTimersByTime(3000)
  expect([spoken(), spoken('assertive')], 'nobody reads it later').toEqual(['', ''])
})

test('news that come together are spoken together, and never lost to other texts', () => {
  tell('Saved')
  vi.advanceTimersByTime(50)
  tell('Ana: Done?')
  tell('Ben: Yes')
  vi.advanceTimersByTime(50)
  expect(spoken()).toBe('Saved. Ana: Done? Ben: Yes')
  tell('Sent')
  announce('Zoom 110%')
  announce('Zoom 120%')
  vi.advanceTimersByTime(100)
  expect(spoken()).toBe('Zoom 120%. Sent')
})

test('tells of work that takes longer than a second, and still does', async () => {
  const store = createStore({ pending: false })
  const destroys: (() => void)[] = []
  const onDestroy = (callback: () => void) => destroys.push(callback)
  announcePending({ store, options: () => ({}), onDestroy }, () => store.get().pending)
  const workFor = async (ms: number) => {
    store.set({ pending: true })
    await vi.advanceTimersByTimeAsync(ms)
    await vi.dynamicImportSettled()
    store.set({ pending: false })
    await vi.advanceTimersByTimeAsync(1000)
    return spoken()
  }
  expect(await workFor(999)).not.toBe('Loading')
  expect(await workFor(1000)).toBe('Loading')
  destroys.forEach(destroy => destroy())
})
