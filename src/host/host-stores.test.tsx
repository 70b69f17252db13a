import { expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { initialShellState } from '#bridge/shell-state.ts'
import { fakeHost } from './testing/fake-host.ts'
import { useHostStore, watchHostStore } from './host-stores.ts'

test('what a store tells is newer than what was read of it', async () => {
  const read = Promise.withResolvers<unknown>()
  const host = fakeHost({ 'app.getStore': () => read.promise })
  const onValue = vi.fn()
  const stop = watchHostStore('shell', onValue)
  host.tell('store', 'settings', 'other')
  host.tell('store', 'shell', 'told')
  read.resolve('read')
  await host.call.mock.results[0]?.value
  await Promise.resolve()
  expect(onValue.mock.calls).toEqual([['told']])

  stop()
  host.tell('store', 'shell', 'late')
  expect(onValue).toHaveBeenCalledTimes(1)
  expect(host.listening()).toBe(0)
})

test('who comes later sees what was known last, and hears of changes again', async () => {
  const host = fakeHost({ 'app.getStore': () => ({ ...initialShellState, unread: 1 }) })
  const Unread = () => <output>{useHostStore('shell')[0]?.unread ?? '?'}</output>
  const first = render(<Unread />)
  await expect.poll(() => first.host.textContent).toBe('1')
  first.unmount()
  expect(host.listening()).toBe(0)

  const second = render(<Unread />)
  expect(second.host.textContent).toBe('1')
  host.tell('store', 'shell', { ...initialShellState, unread: 2 })
  await expect.poll(() => second.host.textContent).toBe('2')
})
