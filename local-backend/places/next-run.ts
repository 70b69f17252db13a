import type { Repeat } from '#modules/trigger/data.ts'
import { instantAt, wallClock } from '#modules/zone-clock.ts'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS
/** The 29th of February comes again after eight years at the latest. */
const LAST_DAY = 8 * 366

/** When a rule says to run next. Nothing for a rule that doesn't hold together, or whose time is over. */
export function nextRun(repeat: Repeat, after: Date): Date | undefined {
  const { every, time, timeZone, date, intervalMinutes } = repeat
  if (!isZone(timeZone)) return undefined
  if (every === 'minutes') return new Date(after.getTime() + (intervalMinutes ?? 60) * 60_000)
  if (every !== 'once') return nextByLine(lineOf(repeat), timeZone, after)
  const wall = Date.parse(`${date}T${time}:00Z`)
  const run = Number.isNaN(wall) ? undefined : new Date(instantAt(wall, timeZone))
  return run && run > after ? run : undefined
}

/** The rule as a cron line: minute, hour, day of the month, month, weekday. */
function lineOf({ every, time, weekday, cron = '' }: Repeat): string {
  const [hour, minute] = time.split(':').map(Number)
  const lines = {
    hour: `${minute} * * * *`,
    day: `${minute} ${hour} * * *`,
    weekdays: `${minute} ${hour} * * 1-5`,
    week: weekday === undefined ? '' : `${minute} ${hour} * * ${weekday}`,
    cron,
  }
  return every in lines ? lines[every as keyof typeof lines] : ''
}

function nextByLine(line: string, timeZone: string, after: Date): Date | undefined {
  const fields = line.trim().split(/\s+/)
  const [minutes, hours, days, months, weekdays] = RANGES.map(([from, to], index) => valuesOf(fields[index], from, to))
  if (fields.length !== RANGES.length || !minutes || !hours || !days || !months || !weekdays) return undefined
  // As everywhere with such lines: where both kinds of days are told, either is enough.
  const isEither = fields[2] !== '*' && fields[4] !== '*'

  const isDay = (date: Date) => {
    const byDate = days.has(date.getUTCDate())
    const byWeekday = weekdays.has(date.getUTCDay()) || (weekdays.has(7) && date.getUTCDay() === 0)
    return months.has(date.getUTCMonth() + 1) && (isEither ? byDate || byWeekday : byDate && byWeekday)
  }
  // What runs every hour also does in the one that comes twice.
  if (fields[1] === '*') {
    const begun = after.getTime() - (after.getTime() % MINUTE_MS)
    for (let run = begun + MINUTE_MS; run <= begun + HOUR_MS; run += MINUTE_MS) {
      const wall = new Date(wallClock(run, timeZone))
      if (minutes.has(wall.getUTCMinutes()) && isDay(wall)) return new Date(run)
    }
  }

  const today = Math.floor(wallClock(after.getTime(), timeZone) / DAY_MS)
  for (let day = today; day <= today + LAST_DAY; day++) {
    const date = new Date(day * DAY_MS)
    if (!isDay(date)) continue
    for (const hour of hours) {
      for (const minute of minutes) {
        const run = new Date(instantAt(date.setUTCHours(hour, minute), timeZone))
        if (run > after) return run
      }
    }
  }
  return undefined
}

/** Minute, hour, day of the month, month and weekday, where Sunday is 0 or 7. */
const RANGES = [
  [0, 59],
  [0, 23],
  [1, 31],
  [1, 12],
  [0, 7],
] as const

// Such as `*`, `5`, `1-5`, `*/10` and lists of them.
function valuesOf(field = '', from: number, to: number): ReadonlySet<number> | undefined {
  const values: number[] = []
  for (const part of field.split(',')) {
    const [, all, first, last, step = '1'] = /^(?:(\*)|(\d+)(?:-(\d+))?)(?:\/(\d+))?$/.exec(part) ?? []
    const begin = all ? from : Number(first)
    const end = all || (first && !last && part.includes('/')) ? to : Number(last ?? first)
    if (!(begin >= from && end <= to && begin <= end && Number(step) > 0)) return undefined
    for (let value = begin; value <= end; value += Number(step)) values.push(value)
  }
  return new Set(values.sort((a, b) => a - b))
}

function isZone(timeZone: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en-US', { timeZone }))
  } catch {
    return false // Intl says so with an error
  }
}
