import { expect, test, vi } from 'vitest'
import type { Procedure } from '../runtime/procedure.ts'
import { openStores, storeService } from '../runtime/stores.ts'
import { stores as table } from '../stores/stores.ts'
import { shellRouter } from './shell-router.ts'

const stores = storeService<typeof table>(openStores(table, { get: () => undefined, set: () => {} }, () => {}))
const updates = {
  retryUpdate: vi.fn(),
  installUpdate: vi.fn(),
  retryRendererUpdate: vi.fn(),
  applyRendererUpdate: vi.fn(),
}
const router: Readonly<Record<string, Procedure>> = shellRouter(
  updates,
  () => {},
  () => {},
)
const call = (name: string, input?: unknown) =>
  router[name]?.run({ input, stores: stores as never, fail: () => expect.unreachable() })

test('a link waits until the page is there, not at an older one', async () => {
  stores.update('shell', shell => ({ ...shell, link: '/newer' }))
  await call('opened', '/older')
  expect(stores.get('shell').link).toBe('/newer')
  await call('opened', '/newer')
  expect(stores.get('shell').link).toBeNull()
})

test('what is announced is installed: new pages or a new application', async () => {
  stores.update('shell', shell => ({ ...shell, updateStatus: { phase: 'ready', kind: 'reload' } }))
  await call('installUpdate')
  expect([updates.applyRendererUpdate.mock.calls.length, updates.installUpdate.mock.calls.length]).toEqual([1, 0])
  stores.update('shell', shell => ({ ...shell, updateStatus: { phase: 'ready' } }))
  await call('installUpdate')
  expect([updates.applyRendererUpdate.mock.calls.length, updates.installUpdate.mock.calls.length]).toEqual([1, 1])
})
