import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { createMessageLog, type LogRow } from './testing/message-log.tsx'

const heights = [40, 64, 120, 300]
const rowsOf = (count: number): readonly LogRow[] =>
  Array.from({ length: count }, (_, index) => ({
    key: String(index),
    height: heights[index % heights.length] ?? 0,
  }))
const many = rowsOf(10_000)
const few = rowsOf(100)

function mount(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  host.style.float = 'left'
  const root = createRoot(host)
  flushSync(() => root.render(element))
  return {
    scroller: host.querySelector('[data-log]'),
    unmount: () => {
      root.unmount()
      host.remove()
    },
  }
}
const frame = () => new Promise(requestAnimationFrame)

/** Until the log has come to its end, where it opens. */
async function open(rows: readonly LogRow[]) {
  const { Log } = createMessageLog()
  const { scroller, unmount } = mount(<Log rows={rows} />)
  scroller?.dispatchEvent(new Event('scroll'))
  await Promise.resolve()
  scroller?.getBoundingClientRect()
  unmount()
}

const { Log } = createMessageLog()
const { scroller } = mount(<Log rows={many} />)
const plain = mount(
  <div data-log="" style={{ width: 300, height: 600, overflow: 'auto' }}>
    {few.map(({ key, height }) => (
      <div key={key} style={{ height }}>
        {key}
      </div>
    ))}
  </div>,
)
const STEPS = 20

/** Scrolls by wheel steps, and counts the frames that show a gap. */
async function scroll(element: Element | null) {
  if (!element) return
  const { left, top, bottom } = element.getBoundingClientRect()
  for (let step = 0; step < STEPS; step++) {
    element.scrollTop += step < STEPS / 2 ? -100 : 100
    await frame()
    for (const y of [top + 20, bottom - 20]) {
      if (document.elementFromPoint(left + 10, y)?.childElementCount !== 0) throw new Error('A frame shows a gap.')
    }
  }
}

export const benches = [
  {
    name: 'opening a log of 10,000 rows, against one of 100',
    atMost: 1.5,
    run: () => open(many),
    baseline: () => open(few),
  },
  {
    name: 'scrolling through 10,000 rows, against 100 that are all rendered',
    atMost: 1.1,
    run: () => scroll(scroller),
    baseline: () => scroll(plain.scroller),
  },
]
