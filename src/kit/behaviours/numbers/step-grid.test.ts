import { expect, it } from 'vitest'
import { alignedMax, applyKeyStep, decimalsOf, snapToStep, stepValue } from './step-grid.ts'

const grid = { min: 0, max: 22, step: 5 }
const free = { min: -Infinity, max: Infinity, step: 0.1 }

it('counts decimals, also of numbers that are written with an exponent', () => {
  expect([12, 0.25, 1e-7, 1.5e-7, Infinity].map(decimalsOf)).toEqual([0, 2, 7, 8, 0])
})

it.each([
  ['up from between two steps', stepValue(7, 1, grid), 10],
  ['down from between two steps', stepValue(7, -1, grid), 5],
  ['up at the end', stepValue(20, 1, grid), 20],
  ['several steps down', stepValue(20, -3, grid), 5],
  ['without the errors of binary fractions', stepValue(0.2, 1, free), 0.3],
  ['from a lowest number that is no whole one', stepValue(0.5, 1, { min: 0.5, max: 9, step: 1 }), 1.5],
  ['by large steps', applyKeyStep(7, { direction: 1, size: 'large' }, { ...grid, largeStep: 10 }), 15],
  [
    'by small steps',
    applyKeyStep(7, { direction: -1, size: 'small' }, { ...grid, largeStep: 10, smallStep: 0.5 }),
    6.5,
  ],
])('moves %s', (_, actual, expected) => {
  expect(actual).toBe(expected)
})

it.each([
  [23, 20],
  [2.5, 5],
  [-9, 0],
])('snaps %d to %d', (value, expected) => {
  expect(snapToStep(value, grid)).toBe(expected)
  expect(alignedMax(grid)).toBe(20)
})
