/**
 * Formats dates in the viewer's own language, or in the one of the sentence around them. Formatters are dear to make and
 * keep their time zone, but the application runs for weeks, and computers travel.
 */
export function dateFormat(
  options: Intl.DateTimeFormatOptions,
  language?: string,
): (timeZone?: string) => Intl.DateTimeFormat {
  let made: { readonly zone: string | number; readonly format: Intl.DateTimeFormat } | undefined
  return timeZone => {
    const zone = timeZone ?? new Date().getTimezoneOffset()
    if (made?.zone !== zone) made = { zone, format: new Intl.DateTimeFormat(language, { ...options, timeZone }) }
    return made.format
  }
}

/** Where the system names no zone, the browser counts in UTC, but calls it by a name that it doesn't take itself. */
export function ownTimeZone(): string {
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions()
  return !timeZone || timeZone === 'Etc/Unknown' ? 'UTC' : timeZone
}
