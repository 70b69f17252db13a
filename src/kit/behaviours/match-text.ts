import { composed, pageFold, searchFold } from './fold-text.ts'

export type MatchMode = 'contains' | 'startsWith' | 'fuzzy'
/** A piece of a text, from `start` up to `end`. */
export type MatchRange = { readonly start: number; readonly end: number }
export type Segment = { readonly text: string; readonly match: boolean }

const SEPARATORS = ' -_/.:,()[]@#'

export const isWordStart = (text: string, index: number): boolean =>
  index === 0 || SEPARATORS.includes(text.charAt(index - 1))

/** Where the query matches the text, for highlighting. */
export function matchRanges(text: string, query: string, mode: MatchMode): readonly MatchRange[] {
  const wanted = searchFold(query.trim())
  if (!wanted) return []
  const joined = composed(text)
  const ranges = rangesIn(pageFold(joined), wanted, mode)
  return joined === text ? ranges : rangesAsTyped(text, ranges)
}

function rangesIn(folded: string, wanted: string, mode: MatchMode): readonly MatchRange[] {
  const rangeAt = (start: number) => [{ start, end: start + wanted.length }]
  if (mode === 'startsWith') {
    const start = leadingBlanks(folded)
    return folded.startsWith(wanted, start) ? rangeAt(start) : []
  }
  const first = folded.indexOf(wanted)
  if (first >= 0) return rangeAt(mode === 'fuzzy' ? (findAtWordStart(folded, wanted, first) ?? first) : first)
  return mode === 'fuzzy' ? joinRanges(findCharacters(folded, wanted) ?? []) : []
}

/** The same ranges in a text whose marks are characters of their own. */
function rangesAsTyped(text: string, ranges: readonly MatchRange[]): readonly MatchRange[] {
  const offsets: number[] = []
  for (const { segment, index } of new Intl.Segmenter().segment(text)) {
    const { length } = composed(segment)
    for (let unit = 0; unit < length; unit++) offsets.push(index + unit)
  }
  const offsetOf = (offset: number) => offsets[offset] ?? text.length
  return ranges.map(({ start, end }) => ({ start: offsetOf(start), end: offsetOf(end) }))
}

export function splitMatches(text: string, ranges: readonly MatchRange[]): readonly Segment[] {
  const segments: Segment[] = []
  let end = 0
  for (const range of ranges) {
    if (range.start > end) segments.push({ text: text.slice(end, range.start), match: false })
    segments.push({ text: text.slice(range.start, range.end), match: true })
    end = range.end
  }
  if (end < text.length || ranges.length === 0) segments.push({ text: text.slice(end), match: false })
  return segments
}

/** Whether a folded text starts with the folded query, or contains it. */
export const matchesFolded = (text: string, query: string, mode: MatchMode): boolean =>
  mode === 'startsWith' ? text.startsWith(query, leadingBlanks(text)) : text.includes(query)

/** The first occurrence, from the given one on, that begins a word. */
export function findAtWordStart(text: string, query: string, first: number): number | undefined {
  for (let index = first; index >= 0; index = text.indexOf(query, index + 1)) {
    if (isWordStart(text, index)) return index
  }
  return undefined
}

/** The places of the query's characters in the text, one after the other; nothing when one is missing. */
export function findCharacters(text: string, query: string): readonly MatchRange[] | undefined {
  const found: MatchRange[] = []
  let from = 0
  for (const character of query) {
    if (character === ' ') continue
    const start = text.indexOf(character, from)
    if (start < 0) return undefined
    from = start + character.length
    found.push({ start, end: from })
  }
  return found
}

function joinRanges(ranges: readonly MatchRange[]): readonly MatchRange[] {
  const joined: MatchRange[] = []
  for (const range of ranges) {
    const last = joined.at(-1)
    if (last?.end === range.start) joined[joined.length - 1] = { start: last.start, end: range.end }
    else joined.push(range)
  }
  return joined
}

function leadingBlanks(text: string): number {
  let index = 0
  while (text.charCodeAt(index) <= 32) index++
  return index
}
