import { expect, test } from 'vitest'
import { resolveSnapPoints, snapIndexOf, type SnapValue } from './snap-points.ts'

const sizes = { container: 700, content: 500, rootFontSize: 16 }

test.each<[SnapValue[], number[]]>([
  [
    [1, 0.5],
    [350, 500],
  ],
  [
    ['2rem', '20%', '300px', 301.5, 'content'],
    [32, 140, 300, 301.5, 500],
  ],
  [['abc', 0, -20, 'px'], [500]],
])('%j are places at %j', (declared, extents) => {
  expect(resolveSnapPoints(declared, sizes).map(({ extent }) => extent)).toEqual(extents)
})

test('values that mean the same place are one, named as the last of them', () => {
  const points = resolveSnapPoints([1, 'content', 0.5], sizes)
  expect(points).toHaveLength(2)
  expect(points[1]).toMatchObject({ id: 'content', value: 'content', extent: 500, ids: ['1', 'content'] })
  expect([1, 'content', 0.5, 0.7, null].map(value => snapIndexOf(points, value))).toEqual([1, 1, 0, -1, -1])
})
