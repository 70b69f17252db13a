import { errorText } from '#src/lib/error-text.ts'
import type { Reading, ReadingState } from '../reading.ts'

const MAX_REASON = 240

/** Takes what would break a line out of another system's text, and cuts it. */
export const cleanText = (text: string, maxLength: number): string =>
  Array.from(text, letter => (letter < ' ' || letter === '\u007F' ? ' ' : letter))
    .join('')
    .trim()
    .slice(0, maxLength)

/** Keeps the last reading beside what went wrong with the next. */
export function failedReading(previous: ReadingState | undefined, error: unknown): ReadingState {
  const reason = cleanText(errorText(error, ''), MAX_REASON)
  const text = previous?.value ? 'Couldn’t refresh. The last reading is kept.' : 'Couldn’t load this reading.'
  return {
    value: previous?.value,
    input: previous?.input,
    loading: false,
    error: [text, reason].filter(Boolean).join(' '),
    reason: reason || 'No result was received. Try again.',
  }
}

/** What came, with a word about the parts of it that couldn't be brought into form. */
export function readState(value: Reading, input?: ReadingState['input']): ReadingState {
  const problems = { ...value.projectionErrors, ...value.presenceErrors }
  return {
    value,
    input,
    loading: false,
    ...(Object.keys(problems).length > 0 && {
      error: 'Some data couldn’t be displayed. Rebuild the workspace to update this view.',
      errorKind: 'projection',
    }),
  }
}
