/**
 * The instant at which the clocks of a time zone show a time, which is given as if it were in UTC. The offset is asked
 * twice, since clocks may change in between; a time that they skip is the one they go on with.
 */
export function instantAt(wall: number, timeZone: string): number {
  const offsetAt = (time: number) => wallClock(time, timeZone) - time
  const first = wall - offsetAt(wall)
  const second = wall - offsetAt(first)
  return offsetAt(second) === offsetAt(first) ? second : Math.max(first, second)
}

/** What the clocks of a time zone show, read as if it were UTC. Throws for an unknown zone. */
export function wallClock(time: number, timeZone: string): number {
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

const formatters = new Map<string, Intl.DateTimeFormat>()
