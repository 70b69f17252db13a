import { expect, it, vi } from 'vitest'
import { createOverlayHost } from './overlay-host.ts'
import type { ToastContent, ToastFields } from './toast-record.ts'
import { createToaster, defaultToaster, toasterInternals } from './toaster.ts'

const makeToaster = () => createToaster({ overlays: createOverlayHost() })

it('shows the newest toast first, and updates one that is there', () => {
  const toaster = makeToaster()
  const first = toaster('Saved', { description: 'To your files' })
  const second = makeToaster()('Elsewhere')
  expect(Number(second.replace('toast-', ''))).toBe(Number(first.replace('toast-', '')) + 1)
  toaster.info({ id: 'sync', title: 'Syncing' })
  const before = toaster.toasts()
  expect(toaster('Synced', { id: 'sync', type: 'success' })).toBe('sync')
  expect(before).toMatchObject([{ title: 'Syncing', type: 'info', version: 1 }, { title: 'Saved' }])
  expect(toaster.toasts()).toMatchObject([{ title: 'Synced', version: 2, order: before[0]?.order }, { title: 'Saved' }])
  expect(toaster.update(first, 'Kept')).toBe(true)
  expect(toaster.toasts()[1]).toMatchObject({ title: 'Kept', description: 'To your files' })
  expect(toaster.update('gone', 'Kept')).toBe(false)
})

it('takes a rendered element as the title, and other fields along', () => {
  const toaster = makeToaster()
  const element = {
    $$typeof: Symbol.for('react.transitional.element'),
    type: 'b',
    props: {},
  } as unknown as ToastContent
  toaster(element, { data: { media: 'avatar' } })
  expect(toaster.toasts()).toMatchObject([{ title: element, data: { media: 'avatar' } }])
})

const lasting = { duration: 9000, priority: 'assertive' } satisfies ToastFields
it.each<[string, ToastFields, ToastFields, Partial<ToastFields>]>([
  ['a loading toast stays', { type: 'loading' }, {}, { duration: Infinity, priority: 'polite' }],
  [
    'its success does not',
    { type: 'loading', ...lasting },
    { type: 'success' },
    { duration: 5000, priority: 'polite' },
  ],
  ['an error interrupts', {}, { type: 'error' }, { duration: 5000, priority: 'assertive' }],
  ['the same type keeps both', { type: 'info', ...lasting }, { type: 'info' }, lasting],
])('chooses duration and priority by the type: %s', (_, fields, update, expected) => {
  const toaster = makeToaster()
  toaster.update(toaster(fields), update)
  expect(toaster.toasts()).toMatchObject([expected])
})

it('closes all toasts but those that refuse', () => {
  const toaster = makeToaster()
  toaster('One')
  toaster('Two', { onDismiss: details => details.reason === 'imperative' && details.cancel() })
  toaster('Three')
  toaster.dismiss()
  expect(toaster.toasts()).toMatchObject([{ title: 'Two' }])
  const { close } = toasterInternals(toaster)
  expect(close(toaster.toasts()[0]?.id ?? '', 'swipe')).toBe(true)
  expect(close('gone', 'swipe')).toBe(false)
})

it('follows a task to its end', async () => {
  const toaster = makeToaster()
  const messages = {
    loading: 'Sending',
    success: (count: number) => `Sent ${count}`,
    error: (error: unknown) => String(error),
  }
  toaster.promise(() => Promise.resolve(2), messages)
  toaster.promise(Promise.resolve(3), { loading: 'Quiet' })
  toaster.promise<number>(() => {
    throw new Error('offline')
  }, messages)
  const types = () => toaster.toasts().map(({ type, title }) => [type, title])
  expect(types()).toEqual([
    ['loading', 'Sending'],
    ['loading', 'Quiet'],
    ['loading', 'Sending'],
  ])
  await expect.poll(types).toEqual([
    ['error', 'Error: offline'],
    ['success', 'Sent 2'],
  ])
})

it('tells of a failure even when its toast was closed, but not of a success', async () => {
  const toaster = makeToaster()
  const messages = { loading: 'Sending', success: 'Sent', error: 'Not sent' }
  const sent = Promise.resolve()
  toaster.promise(sent, messages)
  toaster.promise(Promise.reject(new Error('offline')), messages, { duration: 1, data: { place: 'header' } })
  toaster.dismiss()
  toaster('Later')
  await expect.poll(() => toaster.toasts().length).toBe(2)
  expect(toaster.toasts()).toMatchObject([
    { title: 'Not sent', type: 'error', duration: 5000, data: { place: 'header' } },
    { title: 'Later' },
  ])
  const [failure, later] = toaster.toasts().map(toast => toast.order)
  expect(failure).toBeGreaterThan(later ?? 0)
})

it('reports what a callback of the page throws, and keeps no toast for it', async () => {
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  const toaster = makeToaster()
  const bug = (): never => {
    toaster.dismiss()
    throw new Error('bug')
  }
  toaster.promise(Promise.resolve(), { loading: 'Sending', success: bug })
  toaster('One', { onDismiss: bug })
  toaster('Two')
  await expect.poll(() => report.mock.calls.length).toBe(2)
  expect(toaster.toasts()).toEqual([])
  vi.unstubAllGlobals()
})

it('shows nothing for a task that will never end', () => {
  const toaster = makeToaster()
  expect(() => toaster.promise((() => 5) as never, { loading: 'Sending' })).toThrow(TypeError)
  expect(toaster.toasts()).toEqual([])
})

it('asks once for somebody to show its toasts, unless a region is placed', () => {
  const overlays = createOverlayHost()
  const toaster = createToaster({ overlays })
  const internals = toasterInternals(toaster)
  let changes = 0
  toaster.subscribe(() => changes++)
  internals.attachRegion(false)
  expect(internals.hasPlacedRegion()).toBe(false)
  const detach = internals.attachRegion(true)
  toaster('One')
  expect(overlays.entries()).toEqual([])
  detach()
  detach()
  expect(internals.hasPlacedRegion()).toBe(false)
  expect(changes).toBe(3)
  toaster('Two')
  toaster('Three')
  expect(overlays.entries()).toMatchObject([{ type: 'toaster', data: { toaster } }])
})

it('knows toasters from other things', () => {
  expect(toasterInternals(defaultToaster).hasPlacedRegion()).toBe(false)
  expect(() => toasterInternals({} as never)).toThrow('Expected a toaster from createToaster().')
})

it('lists overlay entries until they are taken away', () => {
  const host = createOverlayHost()
  const seen: number[] = []
  const stop = host.subscribe(() => seen.push(host.entries().length))
  const ids = [host.mount('sheet', 1), host.mount('toaster', 2)]
  expect(host.entries().map(entry => entry.id)).toEqual(ids)
  host.unmount(ids[0] ?? '')
  host.unmount('gone')
  stop()
  host.unmount(ids[1] ?? '')
  expect(seen).toEqual([1, 2, 1])
  const detach = host.attachHost()
  expect(host.hasHost()).toBe(true)
  detach()
  expect(host.hasHost()).toBe(false)
})
