import { type ComponentProps, type ReactNode, useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { DialogContent, DialogRoot, DialogTitle, DialogTrigger } from '../dialog/dialog-parts.tsx'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '../popover/popover-parts.tsx'
import type { PopupBinding } from '../popup/popup-controller-options.ts'
import { sheets } from '../popup/sheet-engine.ts'

const { load } = sheets
afterEach(async () => {
  sheets.load = load
  vi.restoreAllMocks()
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: false })
})

/** Binds popups with more than their component gives. */
function bindWith(more: (content: HTMLElement) => Partial<PopupBinding>) {
  sheets.load = async () => {
    const engine = await import('./present-sheet.ts')
    return {
      ...engine,
      presentSheet: (content, popup, options) => engine.presentSheet(content, popup, { ...options, ...more(content) }),
    }
  }
}

function Popover({ children, ...root }: ComponentProps<typeof PopoverRoot> & { readonly children?: ReactNode }) {
  return (
    <PopoverRoot presentation="sheet" {...root}>
      <PopoverTrigger>Open</PopoverTrigger>
      <PopoverContent style={{ height: 600, background: 'white' }}>
        <p>Text</p>
        {children}
      </PopoverContent>
    </PopoverRoot>
  )
}

const sheet = page.getByRole('dialog')
const extent = () => Math.round(innerHeight - sheet.element().getBoundingClientRect().top)
const open = async () => {
  await userEvent.click(page.getByRole('button', { name: 'Open' }))
  await expect.poll(extent).toBe(600)
}

/** Drags the sheet by its text, so slowly that only the distance counts. */
async function swipe(distance: number) {
  const [x, y] = centerOf(page.getByText('Text').element())
  await mouse.down([x, y])
  for (let step = 1; step <= 5; step++) await mouse.drag([x, y + (distance * step) / 5])
  await new Promise(resolve => setTimeout(resolve, 60))
  await mouse.up([x, y + distance])
}

test('a sheet that is swiped away closes its popup, and the page is as before', async () => {
  const changes: unknown[] = []
  render(<Popover onOpenChange={(isOpen, { reason, source }) => changes.push([isOpen, reason, source])} />)
  await open()
  await expect.poll(() => getComputedStyle(sheet.element()).getPropertyValue('--drawer-dim')).toBe('1')
  await swipe(400)
  await expect.element(sheet).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: 'Open' })).toHaveFocus()
  expect(changes.at(-1)).toEqual([false, 'swipe', 'mouse'])
})

test('on a small touch screen a popover is a sheet for the finger', async () => {
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const reasons: string[] = []
  render(<Popover presentation="auto" onOpenChange={(_, { reason }) => reasons.push(reason)} />)
  await open()
  const [x, y] = centerOf(page.getByText('Text').element())
  await finger.down([x, y])
  for (let step = 1; step <= 10; step++) await finger.move([x, y + step * 50])
  await finger.up()
  await expect.element(sheet).not.toBeInTheDocument()
  await open()
  await finger.tap([200, 50])
  await expect.element(sheet).not.toBeInTheDocument()
  expect(reasons).toEqual(['trigger-press', 'swipe', 'trigger-press', 'outside-press'])
})

test('a press beside the sheet closes it by its own animation', async () => {
  const closes: number[] = []
  const note = (isOpen: boolean) => isOpen || closes.push(performance.now())
  render(<Popover onOpenChange={note} onOpenChangeComplete={note} />)
  await open()
  await mouse.click([200, 50])
  await expect.poll(() => closes.length).toBe(2)
  const [begin = 0, end = 0] = closes
  expect(end - begin).toBeGreaterThan(300)
})

test.each([
  ['keeps its popup open', false],
  ['fails to close it', true],
])('a page that %s gets the sheet back', async (_, fails) => {
  const noted = vi.fn((event: ErrorEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  })
  if (fails) window.addEventListener('error', noted, { capture: true, once: true })
  const asked = vi.fn()
  const Page = () => {
    const [isOpen, setOpen] = useState(false)
    const onOpenChange = (next: boolean, { reason }: { reason: string }) => {
      if (next) return setOpen(next)
      asked(reason)
      if (fails) throw new Error('no')
    }
    return <Popover open={isOpen} onOpenChange={onOpenChange} />
  }
  render(<Page />)
  await open()
  await swipe(400)
  await expect.poll(() => asked.mock.calls).toEqual([['swipe']])
  await expect.poll(extent).toBe(600)
  expect(noted).toHaveBeenCalledTimes(fails ? 1 : 0)
})

test('a dialog that may not be dismissed says so by its sheet', async () => {
  const onDismissAttempt = vi.fn()
  render(
    <DialogRoot presentation="sheet" dismissible={false} onDismissAttempt={({ reason }) => onDismissAttempt(reason)}>
      <DialogTrigger>Open</DialogTrigger>
      <DialogContent style={{ height: 600, background: 'white' }}>
        <DialogTitle>Text</DialogTitle>
      </DialogContent>
    </DialogRoot>,
  )
  await open()
  await expect.poll(() => sheet.element().getAnimations()).toEqual([])
  const animate = vi.spyOn(Element.prototype, 'animate')
  await userEvent.keyboard('{Escape}')
  expect(animate.mock.contexts).toContain(sheet.element())
  await expect.poll(extent).toBe(600)
  await swipe(400)
  await expect.poll(extent).toBe(600)
  expect(onDismissAttempt.mock.calls).toEqual([['escape-key'], ['swipe']])
})

test('a sheet grows to its full size for a text field', async () => {
  bindWith(() => ({ snapPoints: [0.5, 1] }))
  render(
    <Popover>
      <button>First</button>
      <input />
    </Popover>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Open' }))
  await expect.poll(extent).toBe(innerHeight / 2)
  await userEvent.click(page.getByRole('textbox'))
  await expect.poll(extent).toBe(600)
})

test('a sheet over another one tells it how far it is in', async () => {
  render(
    <Popover>
      <PopoverRoot presentation="sheet">
        <PopoverTrigger>More</PopoverTrigger>
        <PopoverContent style={{ height: 300 }}>Inner</PopoverContent>
      </PopoverRoot>
    </Popover>,
  )
  await open()
  const outer = sheet.element()
  const stack = () => getComputedStyle(outer).getPropertyValue('--drawer-stack')
  await userEvent.click(page.getByRole('button', { name: 'More' }))
  await expect.poll(stack).toBe('1')
  await userEvent.keyboard('{Escape}')
  await expect.poll(stack).toBe('0')
})

test('a popup that takes the place of its parent stays in its sheet', async () => {
  bindWith(content => {
    const popup = content.parentElement?.closest<HTMLElement>('[data-slot="popover-content"]') ?? undefined
    const trigger = popup?.querySelector<HTMLElement>('button') ?? undefined
    return popup ? { drillIn: () => ({ popup, trigger }) } : {}
  })
  render(
    <Popover>
      <PopoverRoot presentation="sheet">
        <PopoverTrigger>More</PopoverTrigger>
        <PopoverContent>Inner</PopoverContent>
      </PopoverRoot>
    </Popover>,
  )
  await open()
  await userEvent.click(page.getByRole('button', { name: 'More' }))
  await expect.element(page.getByText('Inner')).toBeVisible()
  await expect.element(page.getByText('Text')).not.toBeVisible()
  await expect.element(page.getByRole('button', { name: 'More' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Text')).toBeVisible()
})

test('a sheet slides up with the on-screen keyboard', async () => {
  render(<Popover />)
  await open()
  const host = sheet.element().parentElement
  const cover = (height: number) => {
    vi.spyOn(VisualViewport.prototype, 'height', 'get').mockReturnValue(innerHeight - height)
    visualViewport?.dispatchEvent(new Event('resize'))
  }
  cover(200)
  expect(host?.getAnimations()).toHaveLength(1)
  await expect.poll(extent).toBe(800)
  cover(0)
  await expect.poll(extent).toBe(600)
})
