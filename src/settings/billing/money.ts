/** Amounts are whole millionths of a dollar. */
const DOLLAR_MICROS = 1_000_000
/** Half a cent: less would be shown as nothing. */
export const LEAST_SHOWN_MICROS = 5000

const usDollars = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' })

export const toMicros = (dollars: number): number => Math.round(dollars * DOLLAR_MICROS)
export const toDollars = (micros: number): number => micros / DOLLAR_MICROS

/** Such as $20.00. What is owed counts as nothing. */
export function formatMicros(micros: number): string {
  if (micros > 0 && micros < LEAST_SHOWN_MICROS) return '<$0.01'
  return usDollars.format(toDollars(Math.max(0, micros)))
}

/** The same for a balance that may be below nothing. */
export const formatBalance = (micros: number): string =>
  micros < 0 ? `-${formatMicros(-micros)}` : formatMicros(micros)

/** Such as $30 or $29.99. */
export const formatCents = (cents: number): string => `$${(cents / 100).toFixed(2).replace(/\.00$/, '')}`
