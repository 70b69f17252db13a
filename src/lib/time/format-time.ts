import { dateFormat } from './date-format.ts'

type Time = number | Date

const MINUTE_MS = 60_000
const HOUR_MINUTES = 60
const DAY_MINUTES = 24 * HOUR_MINUTES
const DAY_MS = DAY_MINUTES * MINUTE_MS

const clockTime = { hour: 'numeric', minute: '2-digit' } as const
const shortDate = { month: 'short', day: 'numeric' } as const
const longDay = { weekday: 'long', month: 'long', day: 'numeric' } as const

const english = new Intl.RelativeTimeFormat('en', { style: 'narrow' })
const clock = dateFormat(clockTime)
const day = dateFormat(longDay)
const dayWithYear = dateFormat({ ...longDay, year: 'numeric' })
const weekdayAndClock = dateFormat({ weekday: 'short', ...clockTime })

/** Such as 3:05 PM. */
export const formatClockTime = (time: Time) => clock().format(time)
/** Such as 3:05, for where the day period is plain. */
export const formatClockTimeBare = (time: Time) =>
  clock()
    .formatToParts(time)
    .map(({ type, value }) => (type === 'dayPeriod' ? '' : value))
    .join('')
    .trim()

/** Such as Nov 27. */
export const formatShortDate = asText(shortDate)
/** Such as Nov 27, 2026. */
export const formatShortDateYear = asText({ ...shortDate, year: 'numeric' })
/** Such as November 27. */
export const formatLongDate = asText({ month: 'long', day: 'numeric' })
/** Such as Nov 27, 3:05 PM. */
export const formatShortDateTime = asText({ ...shortDate, ...clockTime })
/** Such as Nov 27, 2026, 3:05 PM. */
export const formatDateTime = asText({ dateStyle: 'medium', timeStyle: 'short' })

/** How long ago it was, up to a day; then the date. */
export function formatRelativeTime(time: Time): string {
  const minutes = Math.round((Date.now() - Number(time)) / MINUTE_MS)
  if (minutes < 1) return 'just now'
  if (minutes < HOUR_MINUTES) return english.format(-minutes, 'minute')
  if (minutes < DAY_MINUTES) return english.format(-Math.round(minutes / HOUR_MINUTES), 'hour')
  return formatShortDate(time)
}

/** Today and yesterday with the time, other days without it. */
export function formatCalendarTime(time: Time): string {
  const now = new Date()
  if (isSameDay(time, now)) return `Today at ${formatClockTime(time)}`
  if (isSameDay(time, dayBefore(now))) return `Yesterday at ${formatClockTime(time)}`
  return isSameYear(time, now) ? formatShortDate(time) : formatShortDateYear(time)
}

/** The heading above what happened on a day. */
export function formatDayLabel(time: Time): string {
  const now = new Date()
  if (isSameDay(time, now)) return 'Today'
  if (isSameDay(time, dayBefore(now))) return 'Yesterday'
  return (isSameYear(time, now) ? day() : dayWithYear()).format(time)
}

/** When something to come ends or begins. */
export const formatUntil = (time: Time): string =>
  Number(time) - Date.now() > DAY_MS ? weekdayAndClock().format(time) : formatClockTime(time)

export const isSameDay = (a: Time, b: Time): boolean => new Date(a).toDateString() === new Date(b).toDateString()

const isSameYear = (a: Time, b: Time) => new Date(a).getFullYear() === new Date(b).getFullYear()

/** By the calendar: a day in which clocks change has 23 or 25 hours. */
const dayBefore = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() - 1)

function asText(options: Intl.DateTimeFormatOptions) {
  const format = dateFormat(options)
  return (time: Time): string => format().format(time)
}
