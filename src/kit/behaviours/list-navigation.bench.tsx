import { memo, useLayoutEffect, useState, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { createFilteredList, type ListNavigation } from './list-navigation.ts'

const rows = Array.from({ length: 1000 }, (_, index) => String(index))
const STEPS = 50

let list: ListNavigation | undefined
const listbox = defineComponent({
  name: 'listbox',
  state: () => ({ highlighted: null as string | null }),
  live: ['highlighted'],
  api: ({ store }) => {
    list = createFilteredList({ store, focus: 'virtual', active: true, loop: true })
    return list
  },
  slots: define => ({
    root: define({}),
    item: define({
      props: { value: 'key' },
      selects: partSelects({ highlighted: view => [view.key] }),
      live: liveAttrs((state: { highlighted: string | null }, { key }) => ({
        'data-highlighted': state.highlighted === key ? '' : null,
      })),
      bind: (element, part) => part.api.register(part.key, element, () => part.props),
    }),
  }),
})
const Listbox = bindParts(listbox, { root: 'div', item: 'div' })
const KitList = () => (
  <Listbox.Root>
    {rows.map(row => (
      <Listbox.Item key={row} value={row}>
        {row}
      </Listbox.Item>
    ))}
  </Listbox.Root>
)

let highlight: ((row: number) => void) | undefined
const PlainItem = memo(function PlainItem({ row, highlighted }: { row: string; highlighted: boolean }) {
  return <div data-highlighted={highlighted ? '' : undefined}>{row}</div>
})
function PlainList() {
  const [highlighted, setHighlighted] = useState(0)
  useLayoutEffect(() => {
    highlight = setHighlighted
  }, [])
  return (
    <div>
      {rows.map((row, index) => (
        <PlainItem key={row} row={row} highlighted={index === highlighted} />
      ))}
    </div>
  )
}

function mount(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'height: 200px; overflow: auto'
  flushSync(() => createRoot(host).render(element))
  return host
}
mount(<KitList />)
const plain = mount(<PlainList />)

let row = 0
export const benches = [
  {
    name: 'moving the highlight through 1,000 items',
    atMost: 0.5,
    run: () => {
      for (let step = 0; step < STEPS; step++) list?.move(1)
    },
    baseline: () => {
      for (let step = 0; step < STEPS; step++) {
        row = (row + 1) % rows.length
        flushSync(() => highlight?.(row))
        plain.querySelector('[data-highlighted]')?.scrollIntoView({ block: 'nearest' })
      }
    },
  },
]
