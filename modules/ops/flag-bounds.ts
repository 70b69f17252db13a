type Bounds = { readonly min: number; readonly max: number; readonly step: number }

const BOUNDS: ReadonlyMap<string, Bounds> = new Map([
  ['voice-cap-hours', { min: 10, max: 5000, step: 10 }],
  ['charge-gap-share', { min: 0.5, max: 50, step: 0.5 }],
])

/** What the console offers for a numeric flag. */
export const opsFlagBounds = (key: string): Bounds => BOUNDS.get(key) ?? { min: 0, max: 500, step: 1 }
