import { redactRunnerText } from './redact.ts'

const outputKept = 200_000
/** So much more is held, and never shown: a secret whose beginning is gone can't be told for one any more. */
const MARGIN = 65_536

export type KeptOutput = {
  readonly add: (chunk: string) => void
  /** The last of what was printed, without secrets. */
  readonly scrubbed: (secretValues: readonly string[]) => string
}

/** Holds the end of an output, however long that gets. */
export function keepOutput(): KeptOutput {
  let text = ''
  let isCut = false
  return {
    add(chunk) {
      text += chunk
      if (text.length <= outputKept + 2 * MARGIN) return
      text = text.slice(-outputKept - MARGIN)
      isCut = true
    },
    scrubbed(secretValues) {
      const clean = redactRunnerText(text, secretValues)
      const start = Math.max(clean.length - outputKept, isCut ? MARGIN : 0)
      // The cut may go through a character, whose second half is no text.
      return start > 0 ? `…(earlier output left out)\n${clean.slice(start).toWellFormed()}` : clean
    },
  }
}
