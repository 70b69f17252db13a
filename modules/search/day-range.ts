import { instantAt, wallClock } from '../zone-clock.ts'

type DayRange = { readonly start: number; readonly end: number }

/** The day that `today`, `yesterday` or `2027-05-01` names in a time zone, from its first instant to the next day's. */
export function searchDayRange(word: string, timeZone: string, now = Date.now()): DayRange | undefined {
  try {
    const day = dayOf(word, timeZone, now)
    if (day === undefined) return undefined
    return { start: instantAt(day, timeZone), end: instantAt(day + DAY_MS, timeZone) }
  } catch {
    return undefined // an unknown time zone
  }
}

const DAY_MS = 24 * 3_600_000

/** The day's midnight in UTC, which stands for the date alone. */
function dayOf(word: string, timeZone: string, now: number): number | undefined {
  const today = Math.floor(wallClock(now, timeZone) / DAY_MS) * DAY_MS
  if (word === 'today') return today
  if (word === 'yesterday') return today - DAY_MS
  const [, year, month, day] = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(word)?.map(Number) ?? []
  if (year === undefined || month === undefined || day === undefined) return undefined
  const date = new Date(0)
  date.setUTCFullYear(year, month - 1, day)
  const isReal = date.getUTCMonth() === month - 1 && date.getUTCDate() === day
  return isReal ? date.getTime() : undefined
}
