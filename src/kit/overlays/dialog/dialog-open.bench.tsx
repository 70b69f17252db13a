import { useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { tabStops } from '#kit/behaviours/tab-stops.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import type { DialogApi } from './dialog-api.ts'
import { DialogContent, DialogRoot } from './dialog-parts.tsx'

const TIMES = 100
const controller = createController<DialogApi>()
const inside = (
  <>
    <h2>Title</h2>
    <button>OK</button>
  </>
)

const plain: { setOpen?: (open: boolean) => void } = {}

/** An element in the top layer that takes the focus and gives it back. */
function PlainDialog() {
  const [open, setOpen] = useState(false)
  const previous = useRef<Element | null>(null)
  useLayoutEffect(() => {
    plain.setOpen = setOpen
  }, [])
  const show = (element: HTMLElement | null) => {
    if (!element) return undefined
    previous.current = document.activeElement
    element.showPopover()
    tabStops(element)[0]?.focus({ preventScroll: true })
    return () => {
      if (previous.current instanceof HTMLElement) previous.current.focus({ preventScroll: true })
    }
  }
  return open ? (
    <div role="dialog" aria-modal="true" popover="manual" tabIndex={-1} ref={show}>
      {inside}
    </div>
  ) : null
}

function mount(element: React.ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  flushSync(() => root.render(element))
}
mount(
  <DialogRoot controller={controller}>
    <DialogContent>{inside}</DialogContent>
  </DialogRoot>,
)
mount(<PlainDialog />)
const opener = document.body.appendChild(document.createElement('button'))

async function openAndClose(setOpen: (open: boolean) => void) {
  opener.focus()
  for (let time = 0; time < TIMES; time++) {
    flushSync(() => setOpen(true))
    await Promise.resolve()
    flushSync(() => setOpen(false))
    await Promise.resolve()
  }
}

export const benches = [
  {
    name: 'opening and closing a dialog 100 times',
    atMost: 1,
    run: () => openAndClose(open => void controller.setOpen(open)),
    baseline: () => openAndClose(open => plain.setOpen?.(open)),
  },
]
