import { expect, test } from 'vitest'
import { edgesOf, pageOf, positionAfterDrag, positionAtPoint, sideOfThumb, thumbOf } from './axis-geometry.ts'

const page = (position: number, scroll = 1000) => ({ position, client: 200, scroll })

test.each([
  ['at the start', page(0), 100, { size: 20, offset: 0 }],
  ['half way', page(400), 100, { size: 20, offset: 40 }],
  ['beyond the end, as when it bounces', page(900), 100, { size: 20, offset: 80 }],
  ['of very long content, where it still meets the end', page(99_800, 100_000), 100, { size: 16, offset: 84 }],
  ['of content that fits', page(0, 200), 100, { size: 100, offset: 0 }],
  ['of a hidden scrollbar', page(400), 0, { size: 0, offset: 0 }],
])('a thumb %s', (_, metrics, track, thumb) => expect(thumbOf(metrics, track)).toEqual(thumb))

test('a thumb leads to a scroll position', () => {
  expect([-10, 40, 500].map(distance => positionAfterDrag(page(100), 100, distance))).toEqual([0, 500, 800])
  expect([5, 50, 99].map(point => positionAtPoint(page(0), 100, point))).toEqual([0, 400, 800])
  expect(positionAfterDrag(page(0, 200), 100, 50)).toBe(0)
  expect([10, 45, 80].map(point => sideOfThumb({ size: 20, offset: 40 }, point))).toEqual([-1, 0, 1])
  expect(pageOf(page(0))).toBe(175)
})

test('less than a pixel is no way to the edge', () => {
  expect(edgesOf({ position: 0.4, client: 200, scroll: 200.9 })).toMatchObject({ overflows: false, atEnd: true })
  expect(edgesOf(page(799.5))).toMatchObject({ atStart: false, atEnd: true })
})
