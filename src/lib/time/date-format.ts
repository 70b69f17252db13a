/**
 * Formats dates in the language of the application's own words, with the hours as the person's system counts them.
 * Formatters are dear to make and keep their time zone, but the application runs for weeks, and computers travel.
 */
export function dateFormat(options: Intl.DateTimeFormatOptions): (timeZone?: string) => Intl.DateTimeFormat {
  let made: { readonly zone: string | number; readonly format: Intl.DateTimeFormat } | undefined
  return timeZone => {
    const zone = timeZone ?? new Date().getTimezoneOffset()
    if (made?.zone !== zone) made = { zone, format: new Intl.DateTimeFormat(language(), { ...options, timeZone }) }
    return made.format
  }
}

/** English as the system writes it, or else as the application does. */
function language(): string {
  const { locale, hourCycle = 'h12' } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions()
  return /^en\b/.test(locale) ? locale : `en-US-u-hc-${hourCycle}`
}

export const ownTimeZone = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone
