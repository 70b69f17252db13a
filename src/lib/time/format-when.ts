type When = {
  /** For a time element. */
  readonly dateTime: string
  readonly label: string
  /** For its tooltip. */
  readonly full: string
}

const date = { month: 'short', day: 'numeric' } as const
const clock = { hour: 'numeric', minute: '2-digit' } as const

/** A record's time as project screens show it: the hour today, else the date. */
export function formatWhen(time: string, now: Date, timeZone?: string): When {
  const at = new Date(time)
  const format = (options: Intl.DateTimeFormatOptions, moment = at) =>
    new Intl.DateTimeFormat('en-US', { ...options, timeZone }).format(moment)
  const isNow = (options: Intl.DateTimeFormatOptions) => format(options) === format(options, now)

  const full = format({ ...date, year: 'numeric', ...clock })
  if (isNow({ dateStyle: 'short' })) return { dateTime: time, label: format(clock), full }
  return { dateTime: time, label: format(isNow({ year: 'numeric' }) ? date : { ...date, year: 'numeric' }), full }
}
