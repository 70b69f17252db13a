import { cutText } from '#src/lib/cut-text.ts'

const MAX_LENGTH = 60

/** The value as messages quote it. */
export function jsonText(value: unknown): string {
  try {
    // Functions and missing values have no JSON.
    return (JSON.stringify(value) as string | undefined) ?? 'nothing'
  } catch {
    return 'nothing'
  }
}

/** The same, as far as it fits into a sentence. */
export function shortJson(value: unknown): string {
  const text = jsonText(value)
  return text.length > MAX_LENGTH ? `${cutText(text, MAX_LENGTH)}…` : text
}
