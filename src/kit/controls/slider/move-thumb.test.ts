import { expect, test } from 'vitest'
import { moveThumb, nearestStack, thumbBounds, thumbFor } from './move-thumb.ts'

const track = { min: 0, max: 10, step: 3, minStepsBetweenThumbs: 0 }
const fine = { min: 0, max: 1, step: 0.1, minStepsBetweenThumbs: 2 }

test.each([
  ['to the last step inside the range', moveThumb([0], 0, 10, track), [9]],
  ['up to its neighbour', moveThumb([3, 6], 0, 9, track), [6, 6]],
  ['as near as the gap allows', moveThumb([0.1, 0.3], 0, 0.3, fine), [0.1, 0.3]],
  ['away from a neighbour that stands too near', moveThumb([0.5, 0.5], 1, 0.5, fine), [0.5, 0.7]],
])('a thumb moves %s', (_, moved, expected) => {
  expect(moved).toEqual(expected)
})

test('a thumb without room keeps its bounds in order', () => {
  expect(thumbBounds([0.5, 0.5, 0.5], 1, fine)).toEqual({ lower: 0.7, upper: 0.7 })
})

test.each([
  ['the lower of two at the same distance', [2, 4], 3, 0],
  ['the first of a stack below it', [5, 5, 9], 4, 0],
  ['the last of a stack above it', [5, 5, 9], 6, 1],
  ['neither of a stack in its place', [5, 5], 5, undefined],
])('a press takes %s', (_, values, point, thumb) => {
  expect(thumbFor(nearestStack(values, point), point)).toBe(thumb)
})
