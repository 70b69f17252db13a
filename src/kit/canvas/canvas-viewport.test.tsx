import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mouse } from '#kit/behaviours/testing/pointer.ts'
import { createStore } from '#kit/core/state/store.ts'
import { type CanvasDetails, createCanvasViewport } from './canvas-viewport.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
})

/** A surface of 400 × 300 px at the corner of the page; on its layer lies a button far away. */
function makeCanvas() {
  const surface = document.body.appendChild(document.createElement('div'))
  surface.style.cssText = 'position: fixed; left: 0; top: 0; width: 400px; height: 300px; overflow: hidden'
  surface.tabIndex = 0
  const layer = surface.appendChild(document.createElement('div'))
  layer.innerHTML = `
    <input style="position: absolute; left: 10px; top: 10px; width: 50px">
    <button style="position: absolute; left: 1000px; top: 40px; width: 100px; height: 40px">Far</button>`
  const store = createStore({ view: { x: 0, y: 0, zoom: 1 } })
  const reasons: string[] = []
  const canvas = createCanvasViewport(
    { store, onDestroy: callback => ends.push(callback) },
    {
      key: 'view',
      surface: () => surface,
      set: (view, { reason }: CanvasDetails) => {
        reasons.push(reason)
        store.set({ view })
        return true
      },
    },
  )
  const draw = () => {
    layer.style.cssText = `position: absolute; left: 0; top: 0; ${canvas.style(store.get())}`
  }
  draw()
  store.subscribe(draw)
  surface.addEventListener('wheel', canvas.wheel)
  ends.push(() => surface.remove())
  return { surface, layer, canvas, reasons }
}

test('the wheel pans, and zooms about the pointer with Control', () => {
  const { surface, canvas, reasons } = makeCanvas()
  const turn = (init: WheelEventInit) => {
    const event = new WheelEvent('wheel', { cancelable: true, clientX: 100, clientY: 50, ...init })
    surface.dispatchEvent(event)
    expect(event.defaultPrevented).toBe(true)
  }
  turn({ deltaY: 3, deltaMode: WheelEvent.DOM_DELTA_LINE })
  expect(canvas.get()).toEqual({ x: 0, y: -48, zoom: 1 })
  const under = canvas.toCanvas(100, 50)
  turn({ deltaY: 500, ctrlKey: true })
  expect(canvas.get().zoom).toBeCloseTo(Math.exp(-0.5), 9)
  const { x, y } = canvas.toScreen(under)
  expect([Math.round(x), Math.round(y)]).toEqual([100, 50])
  expect(reasons).toEqual(['wheel', 'wheel'])
})

test('the zoom stays within its bounds, and what is the same changes nothing', () => {
  const { canvas, reasons } = makeCanvas()
  expect([canvas.setViewport({ x: 0, y: 0, zoom: 10 }), canvas.get().zoom]).toEqual([true, 4])
  expect([canvas.zoomBy(2), canvas.zoomTo(0.01), canvas.get().zoom]).toEqual([false, true, 0.1])
  expect(canvas.setViewport(canvas.get())).toBe(false)
  canvas.setViewport({ x: 0, y: 0, zoom: 1 })
  expect(canvas.visible()).toEqual({ left: 0, top: 0, right: 400, bottom: 300 })
  const region = { left: 500, top: 0, right: 600, bottom: 100 }
  expect([canvas.reveal(region), canvas.reveal(region), canvas.get()]).toEqual([
    true,
    false,
    { x: -224, y: 24, zoom: 1 },
  ])
  expect(reasons.at(-1)).toBe('focus-in')
})

test('Space and the middle button pan, but not while somebody types', async () => {
  const { surface, canvas } = makeCanvas()
  ends.push(canvas.bindPan(surface))
  let clicks = 0
  surface.addEventListener('click', () => clicks++)
  const drag = async () => {
    await mouse.down([200, 100])
    await mouse.drag([230, 110])
    await mouse.up([230, 110])
  }
  surface.focus()
  await userEvent.keyboard('{ >}')
  expect(surface).toHaveAttribute('data-panning')
  await drag()
  await userEvent.keyboard('{/ }')
  expect([canvas.get(), clicks]).toEqual([{ x: 30, y: 10, zoom: 1 }, 0])
  expect(surface).not.toHaveAttribute('data-panning')

  surface.querySelector('input')?.focus()
  await userEvent.keyboard('{ >}')
  await drag()
  await userEvent.keyboard('{/ }')
  expect([canvas.get().x, clicks, surface.querySelector('input')?.value]).toEqual([30, 1, ' '])
})

test('two fingers pinch about their middle, and one goes on without a jump', () => {
  const { surface, canvas, reasons } = makeCanvas()
  surface.addEventListener('pointerdown', canvas.pointerdown)
  const send = (type: string, pointerId: number, clientX: number) =>
    surface.dispatchEvent(
      new PointerEvent(type, { pointerId, clientX, clientY: 100, pointerType: 'touch', cancelable: true }),
    )
  send('pointerdown', 1, 100)
  send('pointerdown', 2, 200)
  const under = canvas.toCanvas(150, 100)
  send('pointermove', 2, 300)
  expect([canvas.get().zoom, canvas.toScreen(under)]).toEqual([2, { x: 200, y: 100 }])
  const { x } = canvas.get()
  send('pointerup', 1, 100)
  send('pointermove', 2, 310)
  expect([canvas.get().x, new Set(reasons)]).toEqual([x + 10, new Set(['pinch', 'drag'])])
  send('pointerup', 2, 310)
  expect(surface).not.toHaveAttribute('data-panning')
})

test('zoom keys say what they did', async () => {
  const { surface, canvas } = makeCanvas()
  const handled: boolean[] = []
  surface.addEventListener('keydown', event => handled.push(canvas.keydown(event)))
  surface.focus()
  canvas.zoomTo(4)
  await userEvent.keyboard('+')
  await userEvent.keyboard('0')
  await userEvent.keyboard('a')
  expect([handled, canvas.get().zoom]).toEqual([[true, true, false], 1])
  await expect.poll(() => document.querySelector('[role="status"]')?.textContent).toBe('Zoom 100%')
})

test.each(['ltr', 'rtl'])('what the browser scrolls to comes into view, %s', async direction => {
  const { surface, layer, canvas, reasons } = makeCanvas()
  surface.dir = direction
  const place = () => Math.round(layer.getBoundingClientRect().left)
  const before = place()
  const release = canvas.bindFindable(surface)
  expect(place()).toBe(before)
  const far = surface.querySelector('button')
  if (!far) throw new Error('There is no button.')
  far.focus()
  const isShown = () => {
    const { left, right } = far.getBoundingClientRect()
    return left >= 0 && right <= 400
  }
  await expect.poll(() => reasons).toEqual(['focus-in'])
  await new Promise(resolve => setTimeout(resolve, 50))
  expect([isShown(), reasons]).toEqual([true, ['focus-in']])
  canvas.setViewport({ x: 0, y: 0, zoom: 1 })
  far.scrollIntoView()
  await expect.poll(() => reasons.at(-1)).toBe('find-in-page')
  await expect.poll(isShown).toBe(true)
  release()
  expect([surface.scrollLeft, isShown()]).toEqual([0, true])
})
