import { alignedMax, clamp, decimalsOf, roundTo, snapToStep, type StepGrid } from '#kit/behaviours/numbers/step-grid.ts'

type Track = StepGrid & { readonly minStepsBetweenThumbs: number }

/** How far a thumb can go between its neighbours. */
export function thumbBounds(values: readonly number[], index: number, track: Track) {
  const { min, step, minStepsBetweenThumbs } = track
  const gap = minStepsBetweenThumbs * step
  const top = alignedMax(track)
  const previous = values[index - 1]
  const next = values[index + 1]
  const lower = previous === undefined ? min : clamp(sum(previous, gap), min, top)
  return { lower, upper: next === undefined ? top : Math.max(lower, Math.min(sum(next, -gap), top)) }
}

/** Moves one thumb as near to the target as the steps and its neighbours let it; the same list when it stays. */
export function moveThumb(values: readonly number[], index: number, target: number, track: Track): readonly number[] {
  const { lower, upper } = thumbBounds(values, index, track)
  const value = clamp(snapToStep(target, track), lower, upper)
  return value === values[index] ? values : values.with(index, value)
}

const sum = (a: number, b: number) => roundTo(a + b, Math.max(decimalsOf(a), decimalsOf(b)))

/** Thumbs that share a place, by the first and the last of them. */
export type Stack = { readonly first: number; readonly last: number; readonly value: number }

export const stackAt = (values: readonly number[], value: number): Stack => ({
  first: values.indexOf(value),
  last: values.lastIndexOf(value),
  value,
})

/** The thumb of a stack that goes to the point; nothing while both could. */
export function thumbFor({ first, last, value }: Stack, point: number): number | undefined {
  if (first === last || point < value) return first
  return point > value ? last : undefined
}

/** The thumbs that are nearest to a point on the track. */
export function nearestStack(values: readonly number[], point: number): Stack {
  const distances = values.map(value => Math.abs(value - point))
  return stackAt(values, values[distances.indexOf(Math.min(...distances))] ?? point)
}
