const numbers = new Intl.NumberFormat('en-US')

/** With its digits in groups. */
export const grouped = (value: number): string => numbers.format(value)

export const dollars = (amount: number, decimals = 2): string => `$${amount.toFixed(decimals)}`

/** Says whether it grew: "+1.2%", "-0.4%". */
export const signedPercent = (percent: number | undefined): string =>
  percent === undefined ? '0.0%' : `${percent >= 0 ? '+' : ''}${percent.toFixed(1)}%`

/** What part of the whole there is, in whole percent. It may be more than all of it. */
export const shareOf = (part: number, whole: number): number => Math.round((part / Math.max(1, whole)) * 100)

export const sumOf = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0)
