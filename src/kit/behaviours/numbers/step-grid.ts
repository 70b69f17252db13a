/** The numbers from `min`, or from 0 without one, in steps; without a step all of them are on the grid. */
export type StepGrid = { readonly min: number; readonly max: number; readonly step: number }
export type StepSettings = StepGrid & { readonly largeStep: number; readonly smallStep?: number }
export type StepSize = 'step' | 'small' | 'large'

/** The most decimals that `toFixed` takes. */
const MAX_DECIMALS = 100
/** Beyond these digits a quotient shows what binary fractions get wrong. */
const EXACT_DIGITS = 15

export function decimalsOf(value: number): number {
  if (!Number.isFinite(value) || Number.isInteger(value)) return 0
  const [digits = '', exponent = '0'] = String(value).split('e')
  return (digits.split('.')[1]?.length ?? 0) - Number(exponent)
}

/** Gives 0 for what rounds to minus zero, which would be shown with its sign. */
export const roundTo = (value: number, decimals: number): number =>
  Number(value.toFixed(Math.min(decimals, MAX_DECIMALS))) + 0

/** Where the limits cross, the upper one wins. */
export const clamp = (value: number, min: number, max: number): number => Math.min(Math.max(value, min), max)

/** The highest number on the grid. */
export function alignedMax(grid: StepGrid): number {
  const { max, step } = grid
  if (!Number.isFinite(max) || !(step > 0)) return max
  const base = baseOf(grid)
  return onGrid(base + Math.floor(quotient(max - base, step)) * step, grid)
}

/** The nearest number on the grid, the upper one of two. */
export function snapToStep(value: number, grid: StepGrid): number {
  const { min, max, step } = grid
  if (!(step > 0)) return clamp(value, min, max)
  const base = baseOf(grid)
  const nearest = base + Math.round(quotient(value - base, step)) * step
  return onGrid(clamp(nearest, min, alignedMax(grid)), grid)
}

/** Moves by steps; a number between two steps first moves to the next one. */
export function stepValue(value: number, steps: number, grid: StepGrid): number {
  const { min, max, step } = grid
  if (!(step > 0)) return clamp(value + steps, min, max)
  const base = baseOf(grid)
  const count = quotient(value - base, step)
  const start = steps > 0 ? Math.floor(count) : Math.ceil(count)
  return onGrid(clamp(base + (start + steps) * step, min, alignedMax(grid)), grid)
}

/** Moves by what a key or another input asks for, which may be several steps at once. */
export function applyKeyStep(
  value: number,
  { direction, size }: { readonly direction: number; readonly size: StepSize },
  settings: StepSettings,
): number {
  const { min, max, largeStep, smallStep } = settings
  if (size === 'large') return snapToStep(clamp(value + direction * largeStep, min, max), settings)
  return stepValue(value, direction, size === 'small' && smallStep ? { min, max, step: smallStep } : settings)
}

const baseOf = ({ min }: StepGrid) => (Number.isFinite(min) ? min : 0)
const quotient = (a: number, b: number) => Number((a / b).toPrecision(EXACT_DIGITS))
const onGrid = (value: number, grid: StepGrid) =>
  roundTo(value, Math.max(decimalsOf(grid.step), decimalsOf(baseOf(grid))))
