/** How the values of a chart are written. */
export type ChartUnit = 'count' | 'percent' | 'ms' | 'usd' | 'seconds' | 'hours' | 'bytes'
/** A position on the horizontal axis. */
export type ChartX = Date | number | string

const DAY_MS = 86_400_000

const numbers = (options: Intl.NumberFormatOptions) => {
  const format = new Intl.NumberFormat('en-US', options)
  return (value: number) => format.format(value)
}
const short = numbers({ maximumFractionDigits: 1 })
const whole = numbers({ maximumFractionDigits: 0 })
const precise = numbers({ maximumSignificantDigits: 3 })
const compact = numbers({ notation: 'compact', maximumFractionDigits: 1 })
const wholeDollars = numbers({ style: 'currency', currency: 'USD', maximumFractionDigits: 0 })
const dollars = numbers({ style: 'currency', currency: 'USD' })

export function formatChartValue(value: number, unit: ChartUnit): string {
  switch (unit) {
    case 'percent':
      return `${short(value)}%`
    case 'ms':
      return `${value !== 0 && Math.abs(value) < 1 ? precise(value) : whole(value)} ms`
    case 'usd':
      return Number.isInteger(value) ? wholeDollars(value) : dollars(value)
    case 'seconds':
      return `${short(value)} s`
    case 'hours':
      return `${short(value)}h`
    case 'bytes':
      return formatBytes(value)
    default:
      return Math.abs(value) >= 10_000 ? compact(value) : short(value)
  }
}

const BYTE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB']

function formatBytes(bytes: number): string {
  let value = bytes
  let step = 0
  while (Math.abs(value) >= 1024 && step < BYTE_UNITS.length - 1) {
    value /= 1024
    step++
  }
  return `${step === 0 ? whole(value) : short(value)} ${BYTE_UNITS[step]}`
}

const dates = (options: Intl.DateTimeFormatOptions) => {
  const format = new Intl.DateTimeFormat('en-US', { timeZone: 'UTC', ...options })
  return (date: Date) => format.format(date)
}
const timeOfDay = dates({ hour: 'numeric', minute: '2-digit' })
const dateAndTime = dates({ month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' })
const dayOfYear = dates({ month: 'short', day: 'numeric' })

/** Writes positions as short as their neighbours allow: days without times of day, times of one day without the day. */
export function chartXFormatter(positions: readonly ChartX[]): (x: ChartX) => string {
  const instants = positions.filter(x => x instanceof Date).map(Number)
  const hasTimes = instants.some(instant => instant % DAY_MS !== 0)
  const [first = 0, last = 0] = extent(instants)
  const formatDate = !hasTimes ? dayOfYear : last - first <= DAY_MS ? timeOfDay : dateAndTime
  return x => (x instanceof Date ? formatDate(x) : typeof x === 'number' ? short(x) : x)
}

/** The smallest and the largest of many values, which would be too many arguments. */
export function extent(values: readonly number[]): readonly [min: number, max: number] | [] {
  const [first] = values
  if (first === undefined) return []
  let [min, max] = [first, first]
  for (const value of values) {
    if (value < min) min = value
    if (value > max) max = value
  }
  return [min, max]
}

const WHOLE_DATE = /^\d{4}-\d{2}-\d{2}(?<time>[T ]\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?<offset>Z|[+-]\d{2}:?\d{2})?)?$/

/** A text that is a date as a whole becomes one; without an offset it is in UTC, as all labels are. */
export function toChartX(value: unknown): ChartX {
  if (value instanceof Date || typeof value === 'number') return value
  if (typeof value !== 'string') return value === undefined || value === null ? '' : textOf(value)
  const date = WHOLE_DATE.exec(value)?.groups
  if (!date) return value
  return new Date(`${value.replace(' ', 'T')}${date.time && !date.offset ? 'Z' : ''}`)
}

const textOf = (value: unknown): string =>
  typeof value === 'object' ? JSON.stringify(value) : String(value as string | boolean)

/** Equal for positions that are the same. */
export const chartXKey = (x: ChartX): string => (x instanceof Date ? x.toISOString() : String(x))
