import { cutText, shortText } from '#src/lib/cut-text.ts'

const MAX_TITLE = 120
/** A title is cut at a space, if one comes late enough. */
const EARLIEST_CUT = 71
const MAX_BODY = 20_000

/** What may stand before the words of a line: heading, quote, bullet, number and task box, in this order. */
const MARKS = [/^#{1,6}\s+/, /^(?:>\s*)+/, /^[-*+]\s+/, /^\d+[.)]\s+/, /^\[[ xX]\]\s+/]

export type SourceMessage = {
  readonly text: string
  readonly authorName?: string | undefined
  readonly placeLabel?: string | undefined
}

/** The fields proposed for a card that somebody makes from a chat message. */
export function cardFromMessage({ text, authorName = '', placeLabel = '' }: SourceMessage) {
  const lines = text.replaceAll('\r\n', '\n').trim().split('\n')
  const place = placeLabel.trim()
  return { title: titleOf(lines, place), intent: '', body: bodyOf(lines, authorName.trim(), place) }
}

function titleOf(lines: readonly string[], place: string): string {
  const words = lines.map(wordsOf).find(Boolean) ?? `Follow up from ${place || 'chat'}`
  if (words.length <= MAX_TITLE) return words
  const start = cutText(words, MAX_TITLE - 1)
  const space = start.lastIndexOf(' ')
  return `${(space >= EARLIEST_CUT ? start.slice(0, space) : start).trimEnd()}…`
}

const wordsOf = (line: string) =>
  MARKS.reduce((rest, mark) => rest.replace(mark, ''), line.trim())
    .replace(/\s+/g, ' ')
    .trim()

function bodyOf(lines: readonly string[], author: string, place: string): string {
  const from = author && place ? `${author} in ${place}` : author || place || 'chat'
  if (lines.join('') === '') return `From ${from}.`
  const quoted = lines.map(line => (line.trim() ? `> ${line}` : '>'))
  const body = `From ${from}:\n\n${quoted.join('\n')}`
  return shortText(body, MAX_BODY)
}
