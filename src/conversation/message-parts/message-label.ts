import { firstWords } from '#src/lib/markdown/plain-text.ts'
import { formatClockTime } from '#src/lib/time/format-time.ts'

/** So much of a message tells it from another one of the same minute. */
const MAX_LABEL_CHARS = 50

/** How a message is called where something is done with it. */
export function messageLabel(author: string, at: number | undefined, text: string): string {
  const words = firstWords(text, MAX_LABEL_CHARS)
  return `${author}’s message${at === undefined ? '' : ` at ${formatClockTime(at)}`}${words && `: ${words}`}`
}
