/** How a period compares with the one before it. */
export function periodChange(current: number, prior: number): string {
  if (prior === 0) return current > 0 ? `${current} new in window` : FLAT
  const percent = changePercent(current, prior)
  return percent === 0 ? FLAT : `${percent > 0 ? '+' : ''}${percent}% vs prior period`
}

/** In whole percent; `prior` isn't 0. */
export const changePercent = (current: number, prior: number): number => Math.round(((current - prior) / prior) * 100)

const FLAT = 'Flat vs prior period'
