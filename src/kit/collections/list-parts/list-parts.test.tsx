import { expect, test, vi } from 'vitest'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createStore } from '#kit/core/state/store.ts'
import { render } from '#src/lib/testing/render.tsx'
import { prepareAnnouncers } from '../announcer.ts'
import { announceResults } from './announce-results.ts'
import { itemIconSlot } from './item-icon-slot.ts'
import { createLoadMore, type ListStatus } from './load-more.ts'

const spoken = () => document.querySelector('[aria-live=polite]')?.textContent

function listen() {
  const store = createStore({ query: '', count: 3, loading: false, hasEmptyPart: false })
  const stop = announceResults({
    store,
    query: () => store.get().query,
    count: () => store.get().count,
    loading: () => store.get().loading,
    shown: () => true,
    silent: () => false,
    empty: () => store.get().hasEmptyPart,
    announcement: () => undefined,
  })
  return { store, stop }
}

test('the number of results is spoken once the person stops typing, and again once all are there', () => {
  vi.useFakeTimers()
  prepareAnnouncers(document)
  const { store, stop } = listen()
  store.set({ query: 'b' })
  vi.advanceTimersByTime(400)
  store.set({ query: 'be' })
  vi.advanceTimersByTime(599)
  expect(spoken()).toBe('')
  vi.advanceTimersByTime(1)
  expect(spoken()).toBe('3 results')

  store.set({ query: 'ber', loading: true })
  vi.advanceTimersByTime(600)
  expect(spoken()).toBe('Loading')
  store.set({ loading: false, count: 1 })
  vi.advanceTimersByTime(600)
  expect(spoken()).toBe('1 result')

  store.set({ query: 'berx', count: 0, hasEmptyPart: true })
  vi.advanceTimersByTime(600)
  store.set({ query: ' ' })
  vi.advanceTimersByTime(600)
  expect(spoken()).toBe('1 result')
  stop()
  vi.useRealTimers()
})

test('more items are asked for once at the end of a list, and again after an error', async () => {
  const list = { count: 20, status: 'idle' as ListStatus }
  const onLoadMore = vi.fn()
  const more = createLoadMore({ count: () => list.count, status: () => list.status, onLoadMore: () => onLoadMore })
  const { host } = render(
    <div style={{ height: 100, overflow: 'auto' }}>
      <div style={{ height: 500 }} />
    </div>,
  )
  const stop = more.bind(host)
  const scrollTo = async (top: number) => {
    const scrolled = new Promise(resolve => host.addEventListener('scroll', resolve, { capture: true, once: true }))
    host.firstElementChild?.scrollTo({ top })
    await scrolled
    return onLoadMore.mock.calls.length
  }
  expect(await scrollTo(350)).toBe(0)
  expect(await scrollTo(361)).toBe(1)
  expect(await scrollTo(400)).toBe(1)
  list.status = 'error'
  expect(await scrollTo(380)).toBe(2)
  Object.assign(list, { count: 40, status: 'loading' })
  expect(await scrollTo(400)).toBe(2)
  list.status = 'idle'
  more.reached()
  expect(onLoadMore).toHaveBeenCalledTimes(3)
  stop()
})

test('items and their list know that they have icons, which turn with the writing direction', async () => {
  const icons = defineComponent({
    name: 'icons',
    state: () => ({}),
    api: () => ({}),
    slots: define => ({ icon: define(itemIconSlot()) }),
  })
  const { Root, Icon } = bindParts(icons, { icon: 'span' })
  const List = ({ count }: { readonly count: number }) => (
    <div role="listbox" dir="rtl">
      <Root>
        <div role="option">
          {count > 0 && <Icon mirror />}
          {count > 1 && <Icon />}
        </div>
      </Root>
    </div>
  )
  const { host, rerender } = render(<List count={2} />)
  const marks = () => [host.querySelector('[data-has-icons]'), host.querySelector('[data-has-icon]')].map(Boolean)
  expect(marks()).toEqual([true, true])
  const [mirrored, plain] = Array.from(host.querySelectorAll('span'), icon => getComputedStyle(icon).scale)
  expect([mirrored, plain]).toEqual(['-1 1', 'none'])
  rerender(<List count={1} />)
  await Promise.resolve()
  expect(marks()).toEqual([true, true])
  rerender(<List count={0} />)
  await expect.poll(marks).toEqual([false, false])
})
