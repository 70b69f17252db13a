import { shortLine } from '../server/fields.ts'

/** How much of a text is shown on each side of what was found. */
const AROUND = 60

/** A text around what was looked for, in one line. Nothing when it isn't there. */
export function snippetOf(text: string, query: string): string | undefined {
  const at = text.toLowerCase().indexOf(query.toLowerCase())
  if (at < 0) return undefined
  const start = Math.max(0, at - AROUND)
  return shortLine(text.slice(start), at - start + query.length + AROUND)
}
