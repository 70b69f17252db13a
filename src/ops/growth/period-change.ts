/** How a period compares with the one before it. */
export function periodChange(current: number, prior: number): string {
  if (prior === 0) return current > 0 ? `${current} new in window` : FLAT
  const percent = Math.round(((current - prior) / prior) * 100)
  return percent === 0 ? FLAT : `${percent > 0 ? '+' : ''}${percent}% vs prior period`
}

const FLAT = 'Flat vs prior period'
