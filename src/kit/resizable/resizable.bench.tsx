import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { createResizableController, ResizableHandle, ResizablePanel, ResizableRoot } from './resizable-parts.ts'

const STEPS = 100
const cards = Array.from({ length: 200 }, (_, index) => index)

/** What a split usually has on both sides. */
const Cards = () => (
  <ul>
    {cards.map(card => (
      <li key={card}>Card {card}</li>
    ))}
  </ul>
)

const controller = createResizableController()
const plain: { setSize?: (size: number) => void } = {}

/** Renders its panels with each step, as the plainest code would. */
function PlainSplit() {
  const [size, setSize] = useState(50)
  useLayoutEffect(() => {
    plain.setSize = setSize
  }, [])
  return (
    <div style={{ display: 'flex' }}>
      <div style={{ width: `${size}%` }}>
        <Cards />
      </div>
      <div style={{ width: `${100 - size}%` }}>
        <Cards />
      </div>
    </div>
  )
}

const mount = (element: React.ReactNode) => {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(element))
}
mount(
  <ResizableRoot controller={controller}>
    <ResizablePanel>
      <Cards />
    </ResizablePanel>
    <ResizableHandle />
    <ResizablePanel>
      <Cards />
    </ResizablePanel>
  </ResizableRoot>,
)
mount(<PlainSplit />)

const sizes = Array.from({ length: STEPS }, (_, step) => 30 + (step % 40))
export const benches = [
  {
    name: 'moving a split between 400 cards',
    atMost: 0.5,
    run: () => sizes.forEach(size => controller.setLayout([size, 100 - size])),
    baseline: () => sizes.forEach(size => flushSync(() => plain.setSize?.(size))),
  },
]
