type DayRange = { readonly start: number; readonly end: number }

const formatters = new Map<string, Intl.DateTimeFormat>()

/** The day that `today`, `yesterday` or `2027-05-01` names in a time zone, from its first instant to the next day's. */
export function searchDayRange(word: string, timeZone: string, now = Date.now()): DayRange | undefined {
  try {
    const day = dayOf(word, timeZone, now)
    if (day === undefined) return undefined
    return { start: beginOf(day, timeZone), end: beginOf(day + DAY_MS, timeZone) }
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

/** When a date begins there. Its offset is asked twice, since clocks may change in between; they may skip midnight. */
function beginOf(midnight: number, timeZone: string): number {
  const offsetAt = (time: number) => wallClock(time, timeZone) - time
  const first = midnight - offsetAt(midnight)
  const second = midnight - offsetAt(first)
  return offsetAt(second) === offsetAt(first) ? second : Math.max(first, second)
}

/** What the clocks of a time zone show, read as if it were UTC. */
function wallClock(time: number, timeZone: string): number {
  const parts = formatterFor(timeZone).formatToParts(time)
  const [year = 0, month = 1, ...rest] = ['year', 'month', 'day', 'hour', 'minute', 'second'].map(type =>
    Number(parts.find(part => part.type === type)?.value),
  )
  const [day = 1, hour = 0, minute = 0, second = 0] = rest
  const date = new Date(0)
  date.setUTCFullYear(year, month - 1, day)
  return date.setUTCHours(hour % 24, minute, second)
}

function formatterFor(timeZone: string): Intl.DateTimeFormat {
  const known = formatters.get(timeZone)
  if (known) return known
  const number = 'numeric'
  const made = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: number,
    month: number,
    day: number,
    hour: number,
    minute: number,
    second: number,
  })
  formatters.set(timeZone, made)
  return made
}
