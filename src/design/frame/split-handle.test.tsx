import '#design/sheets.css'
import { type ComponentProps, useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MwSplitViewHandle } from './split-handle.tsx'

type Props = Partial<ComponentProps<typeof MwSplitViewHandle>>

function show(props: Props) {
  const log: unknown[] = []
  function Pane() {
    const [width, setWidth] = useState(300)
    return (
      <div style={{ position: 'absolute', left: 400, width, height: 100 }}>
        <MwSplitViewHandle
          label="Width"
          edge="left"
          value={width}
          min={200}
          max={400}
          onResizingChange={resizing => log.push(resizing)}
          onResize={(size, committed) => {
            if (committed || log.at(-1) !== 'live') log.push(committed ? size : 'live')
            setWidth(size ?? 300)
          }}
          {...props}
        />
      </div>
    )
  }
  render(<Pane />)
  const handle = page.getByRole('separator', { name: 'Width' }).element() as HTMLElement
  return { log, handle, point: centerOf(handle) }
}

test.each([
  ['left', '{ArrowRight}', 284],
  ['right', '{ArrowRight}', 316],
  ['left', '{End}', 400],
  ['left', '{Home}', 200],
  ['left', '{Enter}', 250],
  ['left', 'a', undefined],
] as const)('at the %s edge %s gives %s', async (edge, key, size) => {
  const { log, handle } = show({ edge, defaultValue: 250 })
  handle.focus()
  await userEvent.keyboard(key)
  expect(log).toEqual(size === undefined ? [] : [size])
})

test('a pane follows the pointer and keeps its last width', async () => {
  const { log, handle, point } = show({})
  await mouse.down(point)
  await mouse.drag([point[0] - 40, point[1]])
  await expect.poll(() => handle.ariaValueNow).toBe('340')
  await mouse.up([point[0] - 40, point[1]])
  await expect.poll(() => log).toEqual([true, 'live', false, 340])
})

test('Escape gives a dragged pane its width back', async () => {
  const { log, point } = show({})
  await mouse.down(point)
  await mouse.drag([point[0] - 40, point[1]])
  await expect.poll(() => log).toContain('live')
  await userEvent.keyboard('{Escape}')
  expect(log.slice(2)).toEqual([false, 300])
  await mouse.up(point)
})

test('a pane that is dragged very small closes, and has no width to keep', async () => {
  const closed: boolean[] = []
  const { log, point } = show({ onCollapse: () => closed.push(true) })
  await mouse.down(point)
  await mouse.drag([point[0] + 220, point[1]])
  await expect.poll(() => closed).toEqual([true])
  await mouse.up(point)
  expect(log).toEqual([true, false])
})

test('a double press gives a pane its default width', async () => {
  const { log, handle } = show({ defaultValue: 250 })
  await userEvent.dblClick(handle)
  expect(log.at(-1)).toBe(250)
})

test.each([
  { gap: undefined, place: 0 },
  { gap: '0px', place: -4 },
  { gap: '6px', place: -7 },
])('with a gap of $gap it lies $place pixels from its pane', ({ gap, place }) => {
  expect(show({ gap }).handle.offsetLeft).toBe(place)
})
