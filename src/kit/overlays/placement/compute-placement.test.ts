import { expect, test } from 'vitest'
import { computePlacement, type PlacementRequest } from './compute-placement.ts'

const viewport = { x: 0, y: 0, width: 400, height: 300 }
const request: PlacementRequest = {
  side: 'bottom',
  align: 'start',
  sideOffset: 4,
  alignOffset: 0,
  collisionPadding: 8,
  inside: false,
  rtl: false,
}
const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
const size = (width: number, height: number) => ({ width, height })

test.each([
  ['below, at the start', box(100, 100, 50, 20), size(80, 60), {}, { x: 100, y: 124, side: 'bottom' }],
  ['centred', box(100, 100, 50, 20), size(80, 60), { align: 'center' }, { x: 85, y: 124 }],
  ['at the end, moved inwards', box(100, 100, 50, 20), size(30, 60), { align: 'end', alignOffset: 5 }, { x: 115 }],
  ['the start is right where text runs from there', box(100, 100, 50, 20), size(80, 60), { rtl: true }, { x: 70 }],
  ['the start side is right there too', box(100, 100, 50, 20), size(40, 20), { side: 'start', rtl: true }, { x: 154 }],
  [
    'above when that overflows less',
    box(100, 250, 50, 20),
    size(80, 60),
    {},
    { y: 186, side: 'top', available: { width: 384, height: 238 } },
  ],
  ['below when above is no better', box(100, 50, 50, 20), size(80, 290), {}, { y: 74, side: 'bottom' }],
  ['where more of it shows', box(100, 100, 50, 20), size(80, 88), { side: 'top', cut: 200 }, { side: 'bottom' }],
  ['pushed into the viewport', box(350, 100, 30, 20), size(120, 60), {}, { x: 272 }],
  ['but not away from its anchor', box(-300, 100, 30, 20), size(120, 60), {}, { x: -270 }],
  ['over a tall anchor', box(100, 20, 50, 260), size(80, 200), {}, { y: 80, inside: true }],
  ['over a small one if it was', box(100, 140, 50, 20), size(80, 270), { inside: true }, { inside: true }],
] as const)('a popup lies %s', (_, anchor, popup, own, expected) => {
  expect(computePlacement(anchor, popup, viewport, { ...request, ...own })).toMatchObject(expected)
})
