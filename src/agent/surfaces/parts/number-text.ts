export type NumberLimits = {
  readonly min?: number
  readonly max?: number
  readonly step?: number
  readonly required?: boolean
}

const NUMBER = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i

/** The number that a text stands for, or what is wrong with it. Empty text is no number, which may be fine. */
export function parseNumberText(
  text: string,
  { min, max, step, required = false }: NumberLimits,
): { readonly value: number | null } | { readonly error: string } {
  if (text === '') return required ? { error: 'Enter a number.' } : { value: null }
  const value = NUMBER.test(text) ? Number(text) : NaN
  if (!Number.isFinite(value)) return { error: 'Enter a valid number.' }
  if (min !== undefined && value < min) return { error: `Enter ${min} or more.` }
  if (max !== undefined && value > max) return { error: `Enter ${max} or less.` }
  if (step !== undefined && !isOnStep(value, step, min)) return { error: `Use increments of ${step} from ${min ?? 0}.` }
  return { value }
}

/** What the limits allow, for people. */
export const rangeText = ({ min, max, step }: NumberLimits): string =>
  [
    min !== undefined && `Minimum ${min}.`,
    max !== undefined && `Maximum ${max}.`,
    step !== undefined && `Increments of ${step} from ${min ?? 0}.`,
  ]
    .filter(Boolean)
    .join(' ')

/** Allows for the rounding of a division: 0.3 is three steps of 0.1. */
function isOnStep(value: number, step: number, base = 0): boolean {
  const steps = (value - base) / step
  return step > 0 && Math.abs(steps - Math.round(steps)) <= 4 * Number.EPSILON * Math.max(1, Math.abs(steps))
}
