import { foldingVersion, typeaheadFold } from './fold-text.ts'
import type { ListItem } from './list-data.ts'
import { findAtWordStart, findCharacters, isWordStart } from './match-text.ts'

/** A match by keyword counts a little less than the same match by label. */
const KEYWORD_WEIGHT = 0.95

let last = { query: '', version: -1, folded: '' }

/** How well the item fits the query, from 0 to 1; 0 is no match. */
export function fuzzyScore(item: ListItem, query: string): number {
  const version = foldingVersion()
  if (last.query !== query || last.version !== version) last = { query, version, folded: typeaheadFold(query) }
  const { folded } = last
  if (!folded) return 1
  let best = scoreText(item.label, folded)
  for (const keyword of item.keywords ?? []) best = Math.max(best, KEYWORD_WEIGHT * scoreText(keyword, folded))
  return best
}

function scoreText(label: string, query: string): number {
  const text = typeaheadFold(label)
  if (text === query) return 1
  const first = text.indexOf(query)
  if (first < 0) return scoreCharacters(text, query)
  const coverage = (0.09 * query.length) / text.length
  if (first === 0) return 0.9 + coverage
  return (findAtWordStart(text, query, first) === undefined ? 0.6 : 0.75) + coverage
}

/** Scattered characters count more where they begin words or follow each other. */
function scoreCharacters(text: string, query: string): number {
  const found = findCharacters(text, query)
  if (!found) return 0
  let points = 0
  let previousEnd = -1
  for (const { start, end } of found) {
    if (isWordStart(text, start)) points++
    if (start === previousEnd) points++
    previousEnd = end
  }
  return 0.1 + (0.4 * points) / (2 * found.length)
}
