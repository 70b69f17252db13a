const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const FIRST_YEAR = 1900

/** The day of a card's due date, as a date field takes it. */
export const dueDateText = (dueAt = ''): string => dueAt.slice(0, 10)

/** Whether a typed text is a real day. */
export function isDueDate(text: string): boolean {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text) || Number(text.slice(0, 4)) < FIRST_YEAR) return false
  const day = noonOf(text)
  // The 30th of February would be read as a day in March.
  return !Number.isNaN(day.getTime()) && day.toISOString().startsWith(text)
}

/** `2026-12-15` is Dec 15, everywhere in the world. */
export function formatDueDate(dueAt: string): string {
  const day = noonOf(dueDateText(dueAt))
  return Number.isNaN(day.getTime()) ? dueAt : `${MONTHS[day.getUTCMonth()]} ${day.getUTCDate()}`
}

const noonOf = (day: string) => new Date(`${day}T12:00:00Z`)
