import { expect, test } from 'vitest'
import type { SheetConfig, SheetEffect, SheetEvent, SheetGestureState } from './sheet-gesture-state.ts'
import { reduceSheetGesture } from './sheet-gesture.ts'
import { ios, type SheetPhysics } from './sheet-physics.ts'

const configOf = (extents: readonly number[], more: Partial<SheetConfig> = {}): SheetConfig => ({
  snapPoints: extents.map(extent => ({ id: String(extent), extent })),
  dimension: 800,
  dismissible: true,
  expandOnScroll: true,
  physics: ios,
  ...more,
})

/** A sheet that rests at a snap point, after the events. */
function play(config: SheetConfig, restingIndex: number, events: readonly SheetEvent[]) {
  const extent = config.snapPoints[restingIndex]?.extent ?? 0
  let state: SheetGestureState = { phase: 'idle', extent, restingIndex }
  let effects: readonly SheetEffect[] = []
  for (const event of events) ({ state, effects } = reduceSheetGesture(state, event, config))
  return { state, effects }
}

const down: SheetEvent = { type: 'down', time: 0, x: 0, y: 0, pointer: 'touch' }
const moveTo = (y: number, more: Partial<Extract<SheetEvent, { type: 'move' }>> = {}): SheetEvent => ({
  type: 'move',
  time: 10,
  x: 0,
  y,
  ...more,
})
const release = (velocity: number): SheetEvent => ({ type: 'up', time: 100, velocity })
const named = (effects: readonly SheetEffect[], ...types: readonly string[]) =>
  effects.filter(({ type }) => types.includes(type))

test('a finger that moves across leaves the sheet to the page', () => {
  expect(play(configOf([300]), 0, [down, moveTo(3, { x: 10 })]).state).toMatchObject({ phase: 'idle', extent: 300 })
})

test('a sheet follows ever less when it is pulled beyond its largest snap point', () => {
  const { state } = play(configOf([300]), 0, [down, moveTo(-8 - 100)])
  expect(state.extent).toBeCloseTo(300 + 24 * (1 - 1 / ((100 * 1.9) / 24 + 1)))
})

test.each<[string, number, number[], Partial<SheetPhysics>, number, number]>([
  ['a slow release goes to the nearest one', 0, [100, 200, 300], {}, -0.4, 0],
  ['a flick reaches the next one at least', 0, [100, 200, 300], {}, -0.6, 1],
  ['a strong flick passes one by', 0, [100, 200, 300], {}, -2, 2],
  ['or stops there', 0, [100, 200, 300], { skipSnapPoints: false }, -2, 1],
  ['a flick down from the top', 2, [100, 200, 300], {}, 0.6, 1],
  ['a flick down near the smallest one closes', 0, [100, 200, 300], {}, 1, -1],
])('of several snap points, %s', (_, from, extents, physics, velocity, targetIndex) => {
  const config = configOf(extents, { physics: { ...ios, ...physics } })
  const { state, effects } = play(config, from, [down, moveTo(velocity < 0 ? -9 : 9), release(velocity)])
  expect(state).toMatchObject({ phase: 'settling', targetIndex })
  expect(named(effects, 'snap', 'dismiss')).toEqual(
    targetIndex === from
      ? []
      : targetIndex < 0
        ? [{ type: 'dismiss', reason: 'swipe' }]
        : [{ type: 'snap', id: String(extents[targetIndex]), reason: 'swipe' }],
  )
})

test('a sheet that may not be dismissed tells of the attempt and springs back', () => {
  const config = configOf([200, 400], { dismissible: false })
  const { state, effects } = play(config, 1, [down, moveTo(350), release(1)])
  expect(state).toMatchObject({ phase: 'settling', targetIndex: 0, to: 200 })
  expect(named(effects, 'dismiss', 'attempt-dismiss')).toEqual([{ type: 'attempt-dismiss', reason: 'swipe' }])
})

test('a press catches a sheet that moves by itself where it is', () => {
  const events: SheetEvent[] = [
    { type: 'snap-to', time: 0, id: '400', reason: 'imperative' },
    { ...down, time: 60 },
  ]
  const { state } = play(configOf([200, 400]), 0, events)
  expect(state.phase).toBe('dragging')
  expect(state.extent).toBeGreaterThan(230)
  expect(state.extent).toBeLessThan(370)
  const [moved] = reduceSheetGesture(state, moveTo(-5), configOf([200, 400])).effects
  expect(moved).toMatchObject({ type: 'move', extent: expect.closeTo(state.extent + 5) })
})

test('a drag up first makes the sheet larger, then scrolls its list', () => {
  const config = configOf([200, 400])
  const atStart = { scroll: { atStart: true, atEnd: false } }
  const scrolled = { scroll: { atStart: false, atEnd: false } }
  const grown = play(config, 0, [down, moveTo(-108, atStart)])
  expect(grown.state).toMatchObject({ phase: 'dragging', extent: 300 })
  const full = reduceSheetGesture(grown.state, moveTo(-258, atStart), config)
  expect(full.effects).toEqual([
    { type: 'move', extent: 400 },
    { type: 'scroll', delta: 50 },
  ])
  const further = reduceSheetGesture(full.state, moveTo(-268, scrolled), config)
  expect(further.effects).toEqual([{ type: 'scroll', delta: 10 }])
  const thrown = reduceSheetGesture(further.state, release(-1), config)
  expect(thrown.state).toEqual({ phase: 'idle', extent: 400, restingIndex: 1 })
  expect(thrown.effects).toEqual([
    { type: 'fling-scroll', velocity: 1 },
    { type: 'snap', id: '400', reason: 'swipe' },
  ])
})

test('a drag down scrolls the list back before the sheet follows', () => {
  const config = configOf([200, 400])
  const back = play(config, 1, [down, moveTo(20, { scroll: { atStart: false, atEnd: false } })])
  expect(back).toMatchObject({ state: { phase: 'scrolling', extent: 400 }, effects: [] })
  const { state } = reduceSheetGesture(back.state, moveTo(50, { scroll: { atStart: true, atEnd: false } }), config)
  expect(reduceSheetGesture(state, moveTo(80), config).effects).toEqual([{ type: 'move', extent: 370 }])
})

test('only a resting sheet is nudged, and a dragged one goes nowhere else', () => {
  const config = configOf([200, 400])
  const nudge: SheetEvent = { type: 'nudge', time: 0 }
  const snap: SheetEvent = { type: 'snap-to', time: 0, id: '400', reason: 'imperative' }
  expect(play(config, 0, [nudge]).effects).toMatchObject([{ type: 'settle', from: 200, to: 200, velocity: -1 }])
  expect(play(config, -1, [nudge]).effects).toEqual([])
  expect(play(config, 0, [down, moveTo(-20), nudge]).effects).toEqual([])
  expect(play(config, 0, [down, moveTo(-20), snap]).effects).toEqual([])
})
