import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { mount, PlainOptions } from '#kit/collections/list-parts/testing/plain-options.tsx'
import { createController } from '#kit/core/declaring/controller.ts'
import type { SelectApi } from './select-api.ts'
import { SelectContent, SelectItem, SelectRoot, SelectTrigger } from './select-parts.tsx'

const rows = Array.from({ length: 1000 }, (_, index) => `Option ${index}`)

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
      {isOpen && <PlainOptions labels={rows} selected="Option 1" />}
    </div>
  )
}

const nextTask = () => new Promise(resolve => setTimeout(resolve))

// The pointer or the focus is on a select before it opens, which prepares its list.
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
