import { expect, test } from 'vitest'
import { fitRegion, type Padding, panToReveal, type Region, zoomAbout } from './canvas-geometry.ts'

const region = (left: number, top: number, right: number, bottom: number): Region => ({ left, top, right, bottom })

test('zooming keeps what lies under the point', () => {
  const before = { x: 10, y: 20, zoom: 2 }
  const after = zoomAbout(before, 3, { x: 110, y: 20 })
  expect(after).toEqual({ x: -40, y: 20, zoom: 3 })
  expect((110 - after.x) / after.zoom).toBe((110 - before.x) / before.zoom)
})

test.each<[string, Region, Padding, object]>([
  ['a small region no larger than it is', region(0, 0, 10, 10), 32, { x: 395, y: 295, zoom: 1 }],
  ['a large one as a whole', region(0, 0, 1600, 600), 0, { x: 0, y: 150, zoom: 0.5 }],
  ['beside what covers a part', region(0, 0, 400, 400), { left: 400 }, { x: 400, y: 100, zoom: 1 }],
])('shows %s', (_, shown, padding, viewport) => {
  expect(fitRegion(shown, { width: 800, height: 600 }, padding, zoom => Math.min(zoom, 1))).toEqual(viewport)
})

test.each<[string, Region, object]>([
  ['nothing while all shows', region(30, 30, 90, 90), { x: 0, y: 0 }],
  ['just far enough', region(-10, 30, 20, 95), { x: 40, y: -10 }],
  ['to the middle of what is too long', region(0, 0, 200, 50), { x: -100, y: 20 }],
])('to reveal a region the view moves %s', (_, shown, way) => {
  // 200 × 200 pixels at zoom 2, with 20 of them kept free on each side.
  expect(panToReveal(shown, region(0, 0, 100, 100), 20, 2)).toEqual(way)
})
