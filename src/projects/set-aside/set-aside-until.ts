export const setAsideChoices = [
  { id: 'open', label: 'Until someone writes' },
  { id: 'tomorrow', label: 'Tomorrow morning' },
  { id: 'next-week', label: 'Next week' },
  { id: 'date', label: 'Pick a date…' },
] as const
export type SetAsideChoice = (typeof setAsideChoices)[number]['id']

/** In practice only a message brings the thread back. */
const UNTIL_SOMEONE_WRITES_MS = 365 * 24 * 60 * 60 * 1000
const MORNING_HOUR = 9

/** When a thread comes back, in epoch milliseconds; none for a day that is over. `day` is a date field's text. */
export function setAsideUntil(choice: SetAsideChoice, day: string, now: Date): number | undefined {
  if (choice === 'open') return now.getTime() + UNTIL_SOMEONE_WRITES_MS
  const at = choice === 'date' ? dateOf(day) : new Date(now)
  if (choice !== 'date') at.setDate(at.getDate() + (choice === 'next-week' ? 7 : 1))
  const until = at.setHours(MORNING_HOUR, 0, 0, 0)
  return until > now.getTime() ? until : undefined
}

/** The day in local time; an invalid date when a part is missing. */
function dateOf(day: string): Date {
  const [year = NaN, month = NaN, date = NaN] = day.split('-').map(part => (part ? Number(part) : NaN))
  return new Date(year, month - 1, date)
}
