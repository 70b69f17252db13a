import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { DialogContent, DialogRoot } from '../dialog/dialog-parts.tsx'
import { PopoverContent, PopoverRoot } from '../popover/popover-parts.tsx'
import { createOverlayHost } from './overlay-host.ts'
import { ToastRegion, type ToastRegionProps } from './toast-parts.tsx'
import type { ToastFields } from './toast-record.ts'
import { createToaster, type Toaster } from './toaster.ts'

let toaster: Toaster
beforeEach(() => {
  toaster = createToaster({ overlays: createOverlayHost() })
})

const show = (props: ToastRegionProps = {}) =>
  render(
    <>
      <button>Outside</button>
      <ToastRegion toaster={toaster} {...props} />
    </>,
  )
const region = page.getByRole('region', { name: 'Notifications' })
const titles = () => [...document.querySelectorAll('[data-slot="toast-title"]')].map(title => title.textContent)
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const toastNamed = (name: string) => page.getByRole('listitem', { name })

test('shows the newest toasts; one that they push out comes back in its turn', async () => {
  show({ maxVisible: 2 })
  expect(page.getByRole('region').elements()).toEqual([])
  for (const title of ['One', 'Two', 'Three']) toaster({ title, description: `About ${title}` })
  await expect.poll(titles).toEqual(['Three', 'Two'])
  await expect.element(region).toHaveAttribute('aria-keyshortcuts', 'F6')
  await expect.element(toastNamed('Three')).toHaveAccessibleDescription('About Three')
  expect(region.element().getBoundingClientRect()).toMatchObject({ right: innerWidth, bottom: innerHeight })
  expect(toaster.toasts()).toHaveLength(3)
  toaster.dismiss(toaster.toasts()[0]?.id)
  await expect.poll(titles).toEqual(['Two', 'One'])
  toaster.dismiss()
  await expect.poll(titles).toEqual([])
  expect(page.getByRole('region').elements()).toEqual([])
})

test('tells the page where each toast stands in the stack', async () => {
  const { host } = show()
  const section = host.querySelector('section')
  expect(section?.style.getPropertyValue('--toast-count')).toBe('0')
  // A page may hide the region for a while.
  host.hidden = true
  toaster('One')
  await expect.poll(titles).toEqual(['One'])
  expect(section?.style.getPropertyValue('--toast-stack-height')).toBe('0px')
  host.hidden = false
  toaster({ title: 'Two', description: <p style={{ height: 50, margin: 0 }}>More</p> })
  await expect.poll(titles).toEqual(['Two', 'One'])
  const [two, one] = host.querySelectorAll('li')
  const read = (element: Element | null | undefined, name: string) =>
    element && getComputedStyle(element).getPropertyValue(`--toast-${name}`)
  const height = two?.offsetHeight ?? 0
  expect(height).toBeGreaterThan(50)
  await expect.poll(() => read(one, 'offset')).toBe(`${height}px`)
  expect([read(one, 'index'), read(section, 'count')]).toEqual(['1', '2'])
  expect(read(section, 'front-height')).toBe(`${height}px`)
  // The page may stack toasts of one height; what counts is how high they would be.
  if (two) two.style.height = '10px'
  const more = two?.querySelector('p')
  if (more) more.style.height = '80px'
  await expect.poll(() => read(two, 'height')).toBe(`${height + 30}px`)
  expect(two?.offsetHeight).toBe(10)
})

test('F6 leads into the toasts and back', async () => {
  show()
  const outside = page.getByRole('button', { name: 'Outside' })
  await userEvent.click(outside)
  await userEvent.keyboard('{F6}')
  await expect.element(outside).toHaveFocus()
  toaster('One')
  toaster('Two')
  await expect.poll(titles).toEqual(['Two', 'One'])
  await userEvent.keyboard('{F6}')
  await expect.element(toastNamed('Two')).toHaveFocus()
  await expect.element(region).toHaveAttribute('data-expanded')
  await userEvent.keyboard('{F6}')
  await expect.element(outside).toHaveFocus()
  await userEvent.keyboard('{F6}{Tab}')
  await expect.element(toastNamed('One')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(outside).toHaveFocus()
})

test.each(['{F6}', '{Tab}', '{Shift>}{Tab}{/Shift}'])(
  '%s also leaves the toasts when nothing had the focus',
  async key => {
    show()
    toaster('One')
    await expect.poll(titles).toEqual(['One'])
    await userEvent.keyboard('{F6}')
    await expect.element(toastNamed('One')).toHaveFocus()
    await userEvent.keyboard(key)
    expect(document.activeElement).toBe(document.body)
  },
)

test('F6 finds the way back into a shadow root', async () => {
  const { host } = show()
  const input = document.createElement('input')
  host.appendChild(document.createElement('div')).attachShadow({ mode: 'open' }).append(input)
  toaster('One')
  await expect.poll(titles).toEqual(['One'])
  input.focus()
  await userEvent.keyboard('{F6}')
  await expect.element(toastNamed('One')).toHaveFocus()
  await userEvent.keyboard('{F6}')
  expect(input.matches(':focus')).toBe(true)
})

test('the focus of a toast that closes goes to the next one, and at last back', async () => {
  show()
  await userEvent.click(page.getByRole('button', { name: 'Outside' }))
  for (const title of ['One', 'Two', 'Three']) toaster(title)
  await expect.poll(titles).toEqual(['Three', 'Two', 'One'])
  await userEvent.keyboard('{F6}{Tab}{Escape}')
  await expect.element(toastNamed('One')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(toastNamed('Three')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('button', { name: 'Outside' })).toHaveFocus()
  expect(toaster.toasts()).toEqual([])
})

test('a toast stays while a person points at it, and while it refuses to go', async () => {
  show()
  const onDismiss = vi.fn<NonNullable<ToastFields['onDismiss']>>(details => details.cancel())
  toaster('Refuses', { duration: 40, onDismiss })
  await expect.poll(() => onDismiss.mock.calls.length).toBeGreaterThan(1)
  expect(onDismiss.mock.calls[0]?.[0]).toMatchObject({ reason: 'timeout', source: 'programmatic' })
  await mouse.move(centerOf(toastNamed('Refuses').element()))
  const { length } = onDismiss.mock.calls
  await wait(100)
  expect(onDismiss).toHaveBeenCalledTimes(length)
  await mouse.move([5, 400])
  await expect.poll(() => onDismiss.mock.calls.length).toBeGreaterThan(length)
})

test('a button runs its action, and closes the toast when that has succeeded', async () => {
  show()
  const runs: PromiseWithResolvers<void>[] = []
  const onAction = () => {
    const run = Promise.withResolvers<void>()
    runs.push(run)
    return run.promise
  }
  const onCancel = vi.fn()
  const action = { label: 'Undo', onAction }
  const id = toaster('Moved', { duration: Infinity, action, cancel: { label: 'Hide', onCancel } })
  const undo = page.getByRole('button', { name: 'Undo' })
  await userEvent.click(undo)
  await expect.element(undo).toHaveAttribute('aria-busy', 'true')
  await mouse.click(centerOf(undo.element()))
  expect(runs).toHaveLength(1)
  // Now only the action keeps the toast.
  await mouse.move([5, 400])
  undo.element().blur()
  toaster.update(id, { duration: 50 })
  await wait(150)
  await userEvent.hover(undo)
  runs[0]?.reject(new Error('offline'))
  await expect.element(undo).not.toHaveAttribute('data-pending')
  await userEvent.click(undo)
  runs[1]?.resolve()
  await expect.poll(titles).toEqual([])

  toaster('Link', { action: { label: 'Open', href: '#there', dismiss: false }, cancel: { label: 'Hide', onCancel } })
  await expect.element(page.getByRole('link', { name: 'Open' })).toHaveAttribute('href', '#there')
  await userEvent.click(page.getByRole('button', { name: 'Hide' }))
  expect(onCancel).toHaveBeenCalledOnce()
  await expect.poll(titles).toEqual([])
})

/** The page lets only what was swiped leave by a transition. */
const SWIPED = 'li[data-swipe-direction] { transition: opacity 300ms; opacity: 0 }'

test('a toast can be swiped over its edge of the window, and springs back from a short swipe', async () => {
  const { host } = show({ align: 'center' })
  toaster({ title: 'Swipe', duration: Infinity })
  await expect.poll(titles).toEqual(['Swipe'])
  const toast = host.querySelector('li')
  const [x, y] = centerOf(toastNamed('Swipe').element())
  await finger.down([x, y])
  await finger.move([x, y + 12])
  await expect.poll(() => toast?.hasAttribute('data-swiping')).toBe(true)
  await finger.move([x, y + 20])
  await expect.poll(() => parseFloat(toast?.style.getPropertyValue('--toast-swipe-y') ?? '')).toBeCloseTo(20)
  await wait(60)
  await finger.up()
  await expect.poll(() => toast?.style.getPropertyValue('--toast-swipe-y')).toBe('')
  expect(titles()).toEqual(['Swipe'])

  await finger.down([x, y])
  await finger.move([x + 60, y])
  await finger.up()
  expect(titles()).toEqual(['Swipe'])
  host.append(Object.assign(document.createElement('style'), { textContent: SWIPED }))
  await finger.down([x, y])
  await finger.move([x, y + 12])
  await finger.move([x, y + 60])
  await finger.up()
  await expect.poll(() => toast?.getAttribute('data-swipe-direction')).toBe('down')
  expect(toast?.hasAttribute('data-ending-style')).toBe(true)
  await expect.poll(titles).toEqual([])
})

test('toasts that come together are announced together, the urgent ones first', async () => {
  show()
  toaster({ title: 'Saved.', description: 'To your files' })
  toaster.error('Not sent')
  toaster('Shown')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not sent')
  await expect.element(page.getByRole('status')).toHaveTextContent('Shown. Saved. To your files')
  toaster.update(toaster.toasts()[0]?.id ?? '', 'Shown again')
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Shown again$/)
})

test('toasts stay within reach while a modal dialog is open', async () => {
  show()
  render(
    <DialogRoot defaultOpen>
      <DialogContent aria-label="Settings" style={{ position: 'fixed', inset: 0, width: '100%', height: '100%' }}>
        <input />
      </DialogContent>
    </DialogRoot>,
  )
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  const onAction = vi.fn()
  toaster('Moved', { action: { label: 'Undo', onAction } })
  await userEvent.click(page.getByRole('button', { name: 'Undo' }))
  expect(onAction).toHaveBeenCalledOnce()
  toaster('Kept')
  await expect.element(toastNamed('Kept')).toBeVisible()
  await userEvent.keyboard('{F6}')
  await expect.element(toastNamed('Kept')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog', { name: 'Settings' })).toBeVisible()
  await expect.poll(titles).toEqual([])
})

test('a popover stays open while a toast is pressed', async () => {
  show()
  render(
    <PopoverRoot defaultOpen>
      <PopoverContent aria-label="Filter">All</PopoverContent>
    </PopoverRoot>,
  )
  toaster('Moved', { action: { label: 'Undo', dismiss: false } })
  await userEvent.click(page.getByRole('button', { name: 'Undo' }))
  await expect.element(page.getByRole('button', { name: 'Undo' })).toHaveFocus()
  await expect.element(page.getByRole('dialog', { name: 'Filter' })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Outside' }))
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('a toast that closes under a finger lets the others go on', async () => {
  const { host } = show({ align: 'center' })
  const id = toaster('Swiped', { duration: Infinity })
  await expect.poll(titles).toEqual(['Swiped'])
  const [x, y] = centerOf(toastNamed('Swiped').element())
  await finger.down([x, y])
  await finger.move([x, y + 30])
  await expect.poll(() => host.querySelector('[data-swiping]')).not.toBeNull()
  toaster('Other', { duration: 50 })
  toaster.dismiss(id)
  await expect.poll(titles).toEqual(['Other'])
  await finger.up()
  await expect.poll(titles).toEqual([])
})

const LEAVING = 'li { transition: opacity 200ms } li[data-ending-style] { opacity: 0 }'

test('a toast that is shown again while it leaves starts afresh', async () => {
  const { host } = show()
  host.append(Object.assign(document.createElement('style'), { textContent: LEAVING }))
  toaster({ id: 'call', title: 'Calling' })
  await expect.poll(titles).toEqual(['Calling'])
  const first = host.querySelector('li')
  toaster.dismiss('call')
  await expect.poll(() => first?.hasAttribute('data-ending-style')).toBe(true)
  expect(first?.inert).toBe(true)
  toaster({ id: 'call', title: 'Failed' })
  await expect.poll(titles).toEqual(['Failed'])
  const second = host.querySelector('li')
  expect(second).not.toBe(first)
  expect(second?.inert).toBe(false)
  toaster.dismiss('call')
  await expect.poll(titles).toEqual([])
})
