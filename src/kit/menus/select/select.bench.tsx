import { type ReactNode, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { createController } from '#kit/core/controller.ts'
import type { SelectApi } from './select-api.ts'
import { SelectContent, SelectItem, SelectRoot, SelectTrigger } from './select-parts.tsx'

const rows = Array.from({ length: 1000 }, (_, index) => `Option ${index}`)
const handle = () => {}

const controller = createController<SelectApi>()
const KitSelect = () => (
  <SelectRoot defaultValue="Option 1" controller={controller}>
    <SelectTrigger />
    <SelectContent>
      {rows.map(row => (
        <SelectItem key={row} value={row}>
          {row}
        </SelectItem>
      ))}
    </SelectContent>
  </SelectRoot>
)

let setPlainOpen: ((isOpen: boolean) => void) | undefined
/** Shows the list below its trigger, as every popup does in some way. */
function place(list: HTMLElement | null) {
  const box = list?.previousElementSibling?.getBoundingClientRect()
  if (!list || !box) return
  list.showPopover()
  const fits = box.bottom + list.offsetHeight < innerHeight
  list.style.top = `${fits ? box.bottom : 0}px`
}
function PlainSelect() {
  const [isOpen, setOpen] = useState(false)
  useLayoutEffect(() => {
    setPlainOpen = setOpen
  }, [])
  return (
    <div>
      <button type="button" aria-haspopup="listbox" aria-expanded={isOpen}>
        Option 1
      </button>
      {isOpen && (
        <div role="listbox" popover="manual" tabIndex={-1} ref={place}>
          {rows.map(row => (
            <div
              key={row}
              id={row}
              role="option"
              tabIndex={-1}
              aria-selected={row === 'Option 1'}
              data-slot="select-item"
              onClick={handle}
              onPointerMove={handle}
              onPointerDown={handle}
              onMouseDown={handle}
            >
              {row}
            </div>
          ))}
        </div>
      )}
    </div>
  )
}

function mount(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(element))
  return host
}
const nextTask = () => new Promise(resolve => setTimeout(resolve))

// Whoever opens a select has the pointer or the focus on it, which prepares its list.
mount(<KitSelect />)
  .querySelector('button')
  ?.focus()
mount(<PlainSelect />)

async function toggle(setOpen: ((isOpen: boolean) => void) | undefined) {
  for (const isOpen of [true, false]) {
    flushSync(() => setOpen?.(isOpen))
    await nextTask()
  }
}

export const benches = [
  {
    name: 'opening and closing a select of 1,000 options',
    atMost: 2,
    run: () => toggle(controller.setOpen),
    baseline: () => toggle(setPlainOpen),
  },
]
