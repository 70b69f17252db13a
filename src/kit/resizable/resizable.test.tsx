import { type ComponentProps, useState } from 'react'
import { flushSync } from 'react-dom'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { Layout } from './move-handle.ts'
import { createResizableController, ResizableHandle, ResizablePanel, ResizableRoot } from './resizable-parts.ts'

beforeAll(() => page.viewport(1000, 500))
afterAll(() => page.viewport(414, 896))

type RootProps = ComponentProps<typeof ResizableRoot>
type PanelProps = ComponentProps<typeof ResizablePanel>

type GroupProps = RootProps & { panels: readonly PanelProps[]; width?: number; isFixed?: boolean }

/** Panels in 1,000 px, with handles of no width between them. */
function Group({ panels, width = 1000, isFixed, ...props }: GroupProps) {
  return (
    <ResizableRoot {...props} style={{ width, height: 100 }}>
      {panels.flatMap((panel, at) => [
        at > 0 && (
          <ResizableHandle key={`handle ${at}`} id={`handle-${at}`} disabled={isFixed} aria-label={`Resize ${at}`} />
        ),
        <ResizablePanel key={at} id={`panel-${at}`} {...panel} />,
      ])}
    </ResizableRoot>
  )
}

async function show(props: RootProps, panels: readonly PanelProps[]) {
  const log: string[] = []
  const text = (layout: Layout) => layout.map(size => Math.round(size * 10) / 10).join(' ')
  const controller = createResizableController()
  const given: RootProps = {
    onLayoutChange: (layout, { reason }) => log.push(`${reason} ${text(layout)}`),
    onLayoutCommit: (layout, { reason }) => log.push(`commit ${reason} ${text(layout)}`),
    controller,
    ...props,
  }
  const view = render(<Group {...given} panels={panels} />)
  await Promise.resolve()
  const widths = () =>
    Array.from(
      view.host.querySelectorAll('[data-slot="resizable-panel"]'),
      panel => panel.getBoundingClientRect().width,
    )
  const handle = (at = 1) => {
    const element = view.host.querySelector<HTMLElement>(`#handle-${at}`)
    if (!element) throw new Error('There is no such handle.')
    return element
  }
  return { ...view, given, controller, log, widths, handle }
}
const folding = { collapsible: true, minSize: 20 }
const half = [50, 50]

async function drag(element: Element, ...ways: readonly number[]) {
  const [x, y] = centerOf(element)
  await mouse.down([x, y])
  for (const way of ways) {
    await mouse.drag([x + way, y])
    await new Promise(requestAnimationFrame)
  }
  return () => mouse.up([x + (ways.at(-1) ?? 0), y])
}

test('a handle resizes the panels beside it and shuts one that folds', async () => {
  const { handle, widths, log } = await show({ defaultLayout: half }, [folding, {}])
  expect(widths()).toEqual([500, 500])
  const release = await drag(handle(), -200, -390, -410)
  expect(widths()).toEqual([0, 1000])
  await release()
  expect(log).toEqual(['drag 30 70', 'drag 20 80', 'drag 0 100', 'commit drag 0 100'])
  expect(document.querySelector('#panel-0')).toHaveAttribute('inert')
})

test('a key that stays down is one interaction', async () => {
  const { handle, log } = await show({ defaultLayout: [23, 77] }, [folding, {}])
  handle().focus()
  const press = (type: 'keyDown' | 'keyUp') =>
    cdp().send('Input.dispatchKeyEvent', { type, key: 'ArrowLeft', code: 'ArrowLeft', windowsVirtualKeyCode: 37 })
  for (let step = 0; step < 4; step++) await press('keyDown')
  expect(log.splice(0)).toEqual(['step-key 22 78', 'step-key 21 79', 'step-key 20 80', 'step-key 0 100'])
  await press('keyUp')
  expect(log.splice(0)).toEqual(['commit step-key 0 100'])
  expect(handle().getAttribute('aria-valuenow')).toBe('0')
  await userEvent.keyboard('{Enter}')
  expect(log.splice(0)).toEqual(['collapse 20 80', 'commit collapse 20 80'])
  await userEvent.keyboard('{End}')
  expect(log).toEqual(['step-key 100 0', 'commit step-key 100 0'])
})

/** A page that owns the layout and takes its time. */
function LateGroup({ onLayoutChange, ...props }: ComponentProps<typeof Group>) {
  const [layout, setLayout] = useState<Layout>(half)
  const answer: RootProps['onLayoutChange'] = (next, details) => {
    onLayoutChange?.(next, details)
    setTimeout(() => flushSync(() => setLayout(next)), 80) // rendered before the group stops waiting
  }
  return <Group {...props} layout={layout} onLayoutChange={answer} />
}
const answered = () => new Promise(resolve => setTimeout(resolve, 250))

test('a page that passes layouts back late gets each step and one end', async () => {
  const { given, rerender, handle, log, widths } = await show({}, [{}, {}])
  rerender(<LateGroup {...given} panels={[{}, {}]} />)
  const release = await drag(handle(), 10, 30, 60)
  await release()
  await answered()
  expect(log.splice(0)).toEqual(['drag 51 49', 'drag 53 47', 'drag 56 44', 'commit drag 56 44'])
  expect(widths()).toEqual([560, 440])

  handle().focus()
  await userEvent.keyboard('{ArrowRight>3}{/ArrowRight}')
  await answered()
  expect(log.splice(0)).toEqual(['step-key 57 43', 'step-key 58 42', 'step-key 59 41', 'commit step-key 59 41'])

  const letGo = await drag(handle(), 100)
  await userEvent.keyboard('{Escape}')
  await letGo()
  await answered()
  expect([log, widths()]).toEqual([
    ['drag 69 31', 'drag 59 41'],
    [590, 410],
  ])
})

test('a panel keeps its pixels when the group becomes narrower, and has its share back afterwards', async () => {
  const panels = [{ minSize: '300px' }, { minSize: '20rem' }]
  const { given, rerender, widths, log } = await show({ defaultLayout: [35, 65] }, panels)
  rerender(<Group {...given} panels={panels} width={700} />)
  await expect.poll(widths).toEqual([300, 400])
  rerender(<Group {...given} panels={panels} />)
  await expect.poll(widths).toEqual([350, 650])
  expect(log).toEqual(['resize 42.9 57.1', 'resize 35 65'])
})

test('dragging renders nothing of the page', async () => {
  let renders = 0
  const Content = () => {
    renders++
    return null
  }
  const { handle, widths } = await show({ defaultLayout: half }, [{ children: <Content /> }, {}])
  renders = 0
  const release = await drag(handle(), 10, 20, 30)
  await release()
  expect([widths(), renders]).toEqual([[530, 470], 0])
})

test('a handle can be taken beside it, where nothing is clicked then', async () => {
  const clicks: string[] = []
  const button = <button onClick={() => clicks.push('button')} style={{ width: '100%', height: '100%' }} />
  const { handle, widths, rerender, given } = await show({ defaultLayout: half }, [{ children: button }, {}])
  const [x, y] = centerOf(handle())
  await mouse.move([x - 4, y])
  await expect.poll(() => getComputedStyle(document.body).cursor).toBe('ew-resize')
  expect(handle()).toHaveAttribute('data-hovering')
  await mouse.click([x - 4, y])
  await mouse.click([x - 8, y])
  expect(clicks).toEqual(['button'])

  const popup = (
    <div popover="manual" ref={element => element?.showPopover()} style={{ width: 900, height: 300, margin: 0 }} />
  )
  rerender(<Group {...given} panels={[{ children: popup }, {}]} />)
  await mouse.down([x, y])
  await mouse.drag([x + 50, y])
  await mouse.up([x + 50, y])
  expect(widths()).toEqual([500, 500])
})

test('where a row meets a column, both handles go along', async () => {
  const inner = (
    <ResizableRoot orientation="vertical" defaultLayout={half} style={{ height: '100%' }}>
      <ResizablePanel id="top" />
      <ResizableHandle id="inner" />
      <ResizablePanel id="bottom" />
    </ResizableRoot>
  )
  const { handle } = await show({ defaultLayout: half }, [{}, { children: inner }])
  const [x, y] = centerOf(handle())
  await mouse.down([x, y])
  await mouse.drag([x + 100, y + 20])
  await mouse.up([x + 100, y + 20])
  const size = (id: string) => document.getElementById(id)?.style.getPropertyValue('--resizable-panel-size')
  expect([size('panel-0'), size('top')]).toEqual(['60%', '70%'])
})

test('code outside moves panels, and agents only what people could', async () => {
  const { controller, log, rerender, given } = await show({ defaultLayout: half }, [folding, {}])
  expect([controller.collapse('panel-0'), controller.collapse('panel-0'), controller.isCollapsed(0)]).toEqual([
    true,
    false,
    true,
  ])
  expect([controller.expand(0), controller.resize('panel-1', '700px'), controller.setLayout([100])]).toEqual([
    true,
    true,
    false,
  ])
  expect(log.filter(entry => entry.startsWith('commit'))).toEqual([
    'commit imperative 0 100',
    'commit imperative 50 50',
    'commit imperative 30 70',
  ])
  rerender(<Group {...given} panels={[folding, {}]} isFixed />)
  await Promise.resolve()
  expect(withSource('agent', () => [controller.setLayout(half), controller.collapse(0)])).toEqual([false, false])
  expect([controller.getLayout(), controller.setLayout(half)]).toEqual([[30, 70], true])
})

test('a size in rem follows the text size of the page', async () => {
  const { controller } = await show({ defaultLayout: half }, [{}, {}])
  const { style } = document.documentElement
  style.fontSize = '20px'
  controller.resize(0, '10rem')
  style.removeProperty('font-size')
  expect(controller.getLayout()).toEqual([20, 80])
})

test('layouts are kept for each set of panels', async () => {
  const items = new Map<string, string>()
  const storage = {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => void items.set(key, value),
  }
  const props = { autoSaveId: 'work', storage }
  const first = await show({ ...props, defaultLayout: half }, [{}, {}])
  first.controller.setLayout([30, 70])
  first.unmount()
  const again = await show(props, [{}, {}])
  expect(again.widths()).toEqual([300, 700])
  again.rerender(<Group {...again.given} panels={[{}, {}, { defaultSize: 50 }]} />)
  await expect.poll(again.widths).toEqual([150, 350, 500])
})
