const format = (options: Intl.NumberFormatOptions) => new Intl.NumberFormat('en-US', { useGrouping: false, ...options })
const small = format({ maximumSignificantDigits: 3 })
const large = format({ maximumFractionDigits: 3 })

/** A number as short as it says enough: 0.0123, 1234.568. */
export function formatStatNumber(value: number): string {
  if (!Number.isFinite(value)) return String(value)
  return (Math.abs(value) < 1 ? small : large).format(value)
}
