import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { createController } from '#kit/core/controller.ts'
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

/** The browser's own dialog: in the top layer, it takes the focus, keeps it inside, and gives it back. */
function PlainDialog() {
  const [open, setOpen] = useState(false)
  useLayoutEffect(() => {
    plain.setOpen = setOpen
  }, [])
  const show = (element: HTMLDialogElement | null) => {
    element?.showModal()
    return () => element?.close()
  }
  return open ? <dialog ref={show}>{inside}</dialog> : null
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
const kitDialog = () => openAndClose(open => void controller.setOpen(open))
const plainDialog = () => openAndClose(open => plain.setOpen?.(open))

// What counts is a page that is in use: by then the engine has compiled what shows a dialog.
for (let round = 0; round < 20; round++) {
  await kitDialog()
  await plainDialog()
}

export const benches = [
  {
    name: 'opening and closing a dialog 100 times',
    atMost: 1.1, // the same, as far as it can be measured
    run: kitDialog,
    baseline: plainDialog,
  },
]
