import { expect, test } from 'vitest'
import { sheetProgress } from './sheet-progress.ts'

test.each([
  [-1, -50, { dim: 0, progress: 0, expand: 0 }],
  [-1, 100, { dim: 0.5, progress: 0.25, expand: 0 }],
  [-1, 300, { dim: 1, progress: 0.75, expand: 0.5 }],
  [0, 200, { dim: 0, progress: 0.5, expand: 0 }],
  [0, 300, { dim: 0.5, progress: 0.75, expand: 0.5 }],
  [1, 400, { dim: 0, progress: 1, expand: 1 }],
])('undimmed up to snap point %i, a sheet at %i', (undimmedIndex, extent, expected) => {
  expect(sheetProgress(extent, { snapExtents: [200, 400], undimmedIndex })).toEqual(expected)
})
