import { type ComponentProps, type FormEvent, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { PopupApi } from '../popup/create-popup.ts'
import { whileBusy } from '../popup/while-busy.ts'
import { PopoverContent, PopoverRoot, PopoverTitle, PopoverTrigger } from './popover-parts.tsx'

const button = (name: string) => page.getByRole('button', { name })
const dialog = page.getByRole('dialog')

/** A popover at "Open" that lies above a button named "Below". */
function Popover(props: Partial<ComponentProps<typeof PopoverRoot>> & { readonly onPress?: () => void }) {
  const { onPress, ...root } = props
  return (
    <>
      <PopoverRoot {...root}>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverContent style={{ width: 200, height: 50 }}>
          <PopoverTitle>About</PopoverTitle>
          <button>Inside</button>
        </PopoverContent>
      </PopoverRoot>
      <button style={{ position: 'absolute', top: 300 }} onClick={onPress}>
        Below
      </button>
    </>
  )
}

test.each([
  ['goes through a popover that leaves the page alone', false, 1],
  ['ends at one that holds the pointer', 'pointer', 0],
] as const)('a press outside %s', async (_, modal, presses) => {
  const onPress = vi.fn()
  const changes: unknown[] = []
  const onOpenChange = (open: boolean, { reason, source }: { reason: string; source: string }) =>
    changes.push([open, reason, source])
  render(<Popover modal={modal} onOpenChange={onOpenChange} onPress={onPress} />)
  await userEvent.click(button('Open'))
  await expect.element(page.getByRole('dialog', { name: 'About' })).toBeVisible()
  await expect.element(button('Inside')).toHaveFocus()
  await userEvent.click(button('Below'))
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onPress).toHaveBeenCalledTimes(presses)
  await expect.element(button(presses ? 'Below' : 'Open')).toHaveFocus()
  expect(changes).toEqual([
    [true, 'trigger-press', 'mouse'],
    [false, 'outside-press', 'mouse'],
  ])
})

test('the page decides whether a popover that it controls opens', async () => {
  const asked = vi.fn()
  const Page = ({ answers }: { readonly answers: boolean }) => {
    const [open, setOpen] = useState(false)
    const onOpenChange = (next: boolean) => {
      asked(next)
      if (answers) setOpen(next)
    }
    return <Popover open={open} onOpenChange={onOpenChange} />
  }
  const { rerender } = render(<Page answers={false} />)
  await userEvent.click(button('Open'))
  await expect.element(button('Open')).toHaveAttribute('aria-expanded', 'false')
  rerender(<Page answers />)
  await userEvent.click(button('Open'))
  await expect.element(dialog).toBeVisible()
  expect(asked.mock.calls).toEqual([[true], [true]])
})

test('a popover that can not be dismissed tells who tried', async () => {
  const attempts: string[] = []
  render(<Popover dismissible={false} onDismissAttempt={({ reason }) => attempts.push(reason)} />)
  await userEvent.click(button('Open'))
  await userEvent.keyboard('{Escape}')
  await userEvent.click(button('Below'))
  await expect.element(dialog).toBeVisible()
  expect(attempts).toEqual(['escape-key', 'outside-press'])
  await userEvent.click(button('Open'))
  await expect.element(dialog).not.toBeInTheDocument()
})

test('another trigger takes the open popover over', async () => {
  const onPayloadChange = vi.fn()
  render(
    <PopoverRoot onPayloadChange={onPayloadChange}>
      <PopoverTrigger payload="a">A</PopoverTrigger>
      <PopoverTrigger payload="b" style={{ marginLeft: 200 }}>
        B
      </PopoverTrigger>
      <PopoverContent align="start">{({ payload }) => `About ${String(payload)}`}</PopoverContent>
    </PopoverRoot>,
  )
  await userEvent.click(button('A'))
  await expect.element(dialog).toHaveTextContent('About a')
  await userEvent.click(button('B'))
  await expect.element(dialog).toHaveTextContent('About b')
  const { left } = button('B').element().getBoundingClientRect()
  await expect.poll(() => Math.round(dialog.element().getBoundingClientRect().left)).toBe(Math.round(left))
  await expect.element(button('A')).toHaveAttribute('aria-expanded', 'false')
  expect(onPayloadChange.mock.calls.map(([payload]) => payload)).toEqual(['a', 'b'])
})

test('the pointer may cross the gap to a popover that it opened, and a press keeps it open', async () => {
  render(<Popover openOnHover delay={0} />)
  const trigger = centerOf(button('Open').element())
  await mouse.move(trigger)
  await expect.element(dialog).toBeVisible()
  const { left, top, bottom } = dialog.element().getBoundingClientRect()
  await mouse.move([left + 10, top - 2])
  await mouse.move([left + 10, top + 10])
  await expect.element(dialog).toBeVisible()
  await mouse.move([left + 10, bottom + 60])
  await expect.element(dialog).not.toBeInTheDocument()

  await mouse.move(trigger)
  await expect.element(dialog).toBeVisible()
  await mouse.click(trigger)
  await mouse.move([left + 10, bottom + 60])
  await new Promise(resolve => setTimeout(resolve, 50))
  await expect.element(dialog).toBeVisible()
})

test.each([[], ['Other']])('a popover stays where it is when its trigger disappears, beside %o', async (...others) => {
  const Page = ({ isDone = false }) => (
    <PopoverRoot>
      {others.map(name => (
        <PopoverTrigger key={name}>{name}</PopoverTrigger>
      ))}
      {!isDone && <PopoverTrigger style={{ position: 'absolute', left: 150, top: 200 }}>Open</PopoverTrigger>}
      <PopoverContent>Inside</PopoverContent>
    </PopoverRoot>
  )
  const { rerender } = render(<Page />)
  await userEvent.click(button('Open'))
  await expect.element(dialog).toBeVisible()
  const { left, top } = dialog.element().getBoundingClientRect()
  rerender(<Page isDone />)
  await new Promise(requestAnimationFrame)
  await expect.poll(() => dialog.element().getBoundingClientRect()).toMatchObject({ left, top })
})

test('a popover that the pointer opened closes when that leaves the window', async () => {
  render(
    <div style={{ position: 'absolute', top: 100, right: 2 }}>
      <Popover openOnHover delay={0} />
    </div>,
  )
  const [x, y] = centerOf(button('Open').element())
  await mouse.move([x, y])
  await expect.element(dialog).toBeVisible()
  await mouse.move([innerWidth - 1, y])
  await mouse.move([innerWidth + 50, y])
  await expect.element(dialog).not.toBeInTheDocument()
})

test('who opens a popover learns how it closed', async () => {
  const controller = createController<PopupApi>()
  const { host } = render(<Popover controller={controller} />)
  expect(await controller.open({ signal: AbortSignal.abort() })).toMatchObject({ reason: 'imperative' })
  const aborting = new AbortController()
  const aborted = controller.open({ signal: aborting.signal })
  expect([controller.isOpen(), controller.setOpen(true)]).toEqual([true, false])
  aborting.abort()
  expect(await aborted).toMatchObject({ reason: 'imperative' })

  const hidden = controller.open()
  await expect.element(dialog).toBeVisible()
  const trigger = host.querySelector('button')
  if (trigger) trigger.style.display = 'none'
  expect(await hidden).toMatchObject({ reason: 'anchor-hidden' })
})

test('a popover that is opened to be read leaves the focus alone', async () => {
  const controller = createController<PopupApi>()
  render(<Popover controller={controller} modal />)
  const below = button('Below').element() as HTMLElement
  below.focus()
  await whileBusy([button('Open').element()], async () => {
    controller.setOpen(true)
    await expect.element(dialog).toBeVisible()
    await new Promise(resolve => setTimeout(resolve, 50))
    expect([document.activeElement, below.inert]).toEqual([below, false])
    controller.close()
  })
  await expect.element(dialog).not.toBeInTheDocument()
  expect(document.activeElement).toBe(below)
})

test('a field in a popup is no part of the form around it', async () => {
  const onSubmit = vi.fn()
  const send = (event: FormEvent) => (event.preventDefault(), onSubmit())
  render(
    <form onSubmit={send}>
      <input aria-label="Message" />
      <PopoverRoot>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverContent aria-label="Emoji">
          <input aria-label="Search" />
        </PopoverContent>
      </PopoverRoot>
      <button>Send</button>
    </form>,
  )
  await button('Open').click()
  await page.getByLabelText('Search').click()
  await userEvent.keyboard('tada{Enter}')
  expect(onSubmit).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await page.getByLabelText('Message').click()
  await userEvent.keyboard('{Enter}')
  expect(onSubmit).toHaveBeenCalledOnce()
})
