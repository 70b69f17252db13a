import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createDragTracker } from './drag-tracker.ts'
import { type DragOptions, type DragState, trackPointerDrag } from './pointer-drag.ts'
import { finger, mouse } from './testing/pointer.ts'

let element: HTMLElement
let log: string[]
let end: (() => void) | undefined
beforeEach(() => {
  element = document.body.appendChild(document.createElement('div'))
  element.style.cssText = 'position: fixed; left: 0; top: 0; width: 200px; height: 200px; touch-action: none'
  element.addEventListener('click', () => log.push('click'))
  log = []
})
afterEach(() => {
  end?.()
  element.remove()
})

const onPress = (press: (down: PointerEvent) => void) => element.addEventListener('pointerdown', press)
const logged: DragOptions = {
  onStart: () => void log.push('start'),
  onEnd: (_, cancelled) => log.push(cancelled ? 'cancelled' : 'end'),
}
const track = (options: DragOptions) =>
  onPress(down => {
    end = trackPointerDrag(element, down, { ...logged, ...options })
  })

test('a drag reports how far it went and swallows the click that it would cause', async () => {
  const moves: DragState[] = []
  track({ onStart: undefined, onMove: drag => moves.push(drag) })
  await mouse.down([10, 10])
  await mouse.drag([15, 12])
  await mouse.drag([30, 20])
  await mouse.up([30, 20])
  expect(moves.at(-1)).toMatchObject({ x: 30, y: 20, locked: false })
  const total = (axis: 'movementX' | 'movementY') => moves.reduce((sum, move) => sum + move[axis], 0)
  expect([total('movementX'), total('movementY')]).toEqual([20, 10])
  await mouse.click([30, 20])
  expect(log).toEqual(['end', 'end', 'click'])
})

test('all moves of a frame are one', async () => {
  const moves: DragState[] = []
  track({ onMove: drag => moves.push(drag) })
  const send = (type: string, clientX: number) =>
    element.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 7, pointerType: 'touch', clientX }))
  send('pointerdown', 0)
  for (const x of [4, 9, 15]) send('pointermove', x)
  expect(moves).toEqual([])
  await new Promise(requestAnimationFrame)
  expect(moves).toMatchObject([{ x: 15, movementX: 15 }])
  send('pointermove', 20)
  send('pointerup', 20)
  expect(moves[1]).toMatchObject({ x: 20, movementX: 5 })
})

test.each([
  { name: 'jitter below the threshold is a click', options: { threshold: 5 }, to: 14, seen: ['end', 'click'] },
  { name: 'beyond it a drag starts', options: { threshold: 5 }, to: 15, seen: ['start', 'end'] },
  { name: 'a refused drag is none', options: { onStart: () => false }, to: 30, seen: ['click'] },
])('$name', async ({ options, to, seen }) => {
  track(options)
  await mouse.down([10, 10])
  await mouse.drag([to, 10])
  await mouse.up([to, 10])
  expect(log).toEqual(seen)
})

test.each(['a press', 'a pick'])('the browser drags no link away from %s', async start => {
  element.innerHTML = '<a href="#there" style="display: block; height: 100px">There</a>'
  if (start === 'a press') track({})
  else {
    const pick = ({ clientX }: PointerEvent) => clientX >= 30 || undefined
    onPress(down => createDragTracker().startOnMove(element, down, { ...logged, pick }))
  }
  await mouse.down([10, 10])
  for (const x of [15, 20, 30, 40]) await mouse.drag([x, 10])
  await mouse.up([40, 10])
  expect(log).toEqual(['start', 'end'])
})

test('a mouse that was released elsewhere ends its drag', async () => {
  track({})
  await mouse.down([10, 10])
  await mouse.drag([30, 10])
  await mouse.move([40, 10])
  expect(log).toEqual(['start', 'end'])
  await mouse.up([40, 10])
})

test.each([
  { cancelOnEscape: true, seen: ['start', 'cancelled'] },
  { cancelOnEscape: false, seen: ['start', 'end'] },
])('Escape ends a drag: $cancelOnEscape', async ({ cancelOnEscape, seen }) => {
  track({ cancelOnEscape })
  await mouse.down([10, 10])
  await mouse.drag([30, 10])
  await userEvent.keyboard('{Escape}')
  await mouse.up([30, 10])
  expect(log).toEqual(seen)
})

test('a finger that barely moved does not click either', async () => {
  track({})
  await finger.down([10, 10])
  await finger.move([14, 10])
  await finger.up()
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(log).toEqual(['start', 'end'])
})

test('a tracker runs one drag at a time, and gives up one that got stuck', async () => {
  const tracker = createDragTracker()
  const press = (type: string, init: PointerEventInit) => {
    const down = new PointerEvent('pointerdown', { pointerType: type, isPrimary: true, ...init })
    const isAccepted = tracker.accepts(down)
    if (isAccepted) tracker.start(element, down, logged)
    return isAccepted
  }
  expect(press('mouse', { button: 2 })).toBe(false)
  expect(press('touch', { pointerId: 2 })).toBe(true)
  expect(press('touch', { pointerId: 3, isPrimary: false })).toBe(false)
  expect(press('mouse', { pointerId: 1 })).toBe(false)
  expect(press('touch', { pointerId: 4 })).toBe(true)
  expect(log).toEqual(['cancelled'])
  tracker.cancel()
  tracker.cancel()
  expect(log).toEqual(['cancelled', 'cancelled'])
})

test.each([
  { name: 'a release before the pick is a tap', to: [14], seen: ['tap', 'click'] },
  { name: 'a gesture that is no drag is left alone', to: [40], pick: false, seen: ['click'] },
  { name: 'a picked drag swallows the click', to: [30, 40], seen: ['start', 'end'] },
  { name: 'even where it was picked', to: [30, 30], seen: ['start', 'end'] },
])('$name', async ({ to, pick = true, seen }) => {
  const tracker = createDragTracker()
  onPress(down =>
    tracker.startOnMove(element, down, {
      ...logged,
      pick: event => (event.clientX < 20 ? undefined : pick),
      onTap: () => log.push('tap'),
    }),
  )
  await mouse.down([10, 10])
  for (const x of to) await mouse.drag([x, 10])
  await mouse.up([to.at(-1) ?? 0, 10])
  expect(log).toEqual(seen)
})
