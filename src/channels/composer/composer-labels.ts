import { composerTexts } from '#src/conversation/composer/composer-texts.ts'
import { shortText } from '#src/lib/cut-text.ts'

const LONGEST_NAME = 32

type Place = {
  readonly name: string
  /** Stands before the name. */
  readonly mark: string
  readonly thread: boolean
  readonly composerLabel?: string
}

/** What a screen reader calls the field. */
export const composerName = ({ name, mark, thread, composerLabel }: Place): string =>
  thread ? `Reply in thread ${name}` : (composerLabel ?? composerTexts.composer(mark + name))

/** Stands in the empty field. */
export function composerPlaceholder(place: Place): string {
  const { name, mark, thread, composerLabel } = place
  if (thread) return 'Reply in thread'
  const short = shortText(name, LONGEST_NAME)
  return composerLabel ?? composerTexts.composer(mark + short)
}
