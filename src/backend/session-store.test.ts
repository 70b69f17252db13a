import { expect, test, vi } from 'vitest'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { storeOnDemand } from './session-store.ts'

test('opens the store with its first use, and a new one after it was closed', () => {
  const close = vi.fn()
  const open = vi.fn(() => ({ lastClearAt: () => 7, close }) as Partial<LiveRecordsStore> as LiveRecordsStore)
  const store = storeOnDemand(open)
  store.close()
  expect(open).not.toHaveBeenCalled()
  expect([store.lastClearAt(), store.lastClearAt()]).toEqual([7, 7])
  expect(open).toHaveBeenCalledOnce()
  store.close()
  store.lastClearAt()
  expect([open, close].map(call => call.mock.calls.length)).toEqual([2, 1])
})
