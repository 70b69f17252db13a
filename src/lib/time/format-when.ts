import { dateFormat } from './date-format.ts'

type When = {
  /** For a time element. */
  readonly dateTime: string
  readonly label: string
  /** For its tooltip. */
  readonly full: string
}

const date = { month: 'short', day: 'numeric' } as const
const clock = { hour: 'numeric', minute: '2-digit' } as const
const formats = {
  clock: dateFormat(clock, 'en-US'),
  date: dateFormat(date, 'en-US'),
  dateYear: dateFormat({ ...date, year: 'numeric' }, 'en-US'),
  full: dateFormat({ ...date, year: 'numeric', ...clock }, 'en-US'),
  day: dateFormat({ dateStyle: 'short' }, 'en-US'),
  year: dateFormat({ year: 'numeric' }, 'en-US'),
}

/** A record's time as project screens show it: the hour today, else the date. */
export function formatWhen(time: string, now: Date, timeZone?: string): When {
  const at = new Date(time)
  const format = (name: keyof typeof formats, moment = at) => formats[name](timeZone).format(moment)
  const isNow = (name: keyof typeof formats) => format(name) === format(name, now)

  const label = format(isNow('day') ? 'clock' : isNow('year') ? 'date' : 'dateYear')
  return { dateTime: time, label, full: format('full') }
}
