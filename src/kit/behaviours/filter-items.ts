import type { Lenient } from '#kit/core/declaring/lenient.ts'
import { searchFold } from './fold-text.ts'
import {
  isGroup,
  isSeparator,
  itemOf,
  type ListData,
  type ListDataEntry,
  type ListItem,
  type ListSeparator,
} from './list-data.ts'
import { matchesFolded, type MatchMode } from './match-text.ts'

/** Gives a score, of which 0 and less is no match, or whether the item matches. */
export type FilterFunction = Lenient<[item: ListItem, query: string], number | boolean>
type ActiveFilter = MatchMode | FilterFunction
/** How a query filters a list; false keeps every item. */
export type ListFilter = ActiveFilter | false

/** How good a match the item is; 0 is none. */
export function matchScore(item: ListItem, query: string, filter: ListFilter | undefined): number {
  const trimmed = query.trim()
  return filter && trimmed ? scorerOf(query, trimmed, filter)(item) : 1
}

/** What matches the query, in the shape of the list; the list itself when there is nothing to filter. */
export function filterItems<Item extends ListItem>(
  data: ListData<Item>,
  query: string,
  filter: ListFilter | undefined,
  rank = false,
): ListData<Item> {
  const trimmed = query.trim()
  if (!filter || !trimmed) return data
  if (rank) return rankItems(data, query, trimmed, filter)
  return withSeparators(matchesIn(data, scorerOf(query, trimmed, filter)))
}

/** The matches with the highest score first; groups stand where their best item would. */
export function rankItems<Item extends ListItem>(
  data: ListData<Item>,
  query: string,
  trimmed: string,
  filter: ActiveFilter,
): ListData<Item> {
  const matches = matchesIn(data, scorerOf(query, trimmed, filter), true)
  return isFalling(matches) ? withSeparators(matches) : sortByScore(matches).map(({ entry }) => entry)
}

type Match<Entry> = {
  readonly entry: Entry
  readonly score: number
  /** What stood between this match and the one before. */
  readonly separator?: ListSeparator
}

function matchesIn<Item extends ListItem>(
  data: ListData<Item>,
  scoreOf: (item: ListItem) => number,
  rank = false,
): readonly Match<ListDataEntry<Item>>[] {
  const matches: Match<ListDataEntry<Item>>[] = []
  let separator: ListSeparator | undefined
  const add = (entry: ListDataEntry<Item>, score: number) => {
    matches.push({ entry, score, separator })
    separator = undefined
  }
  for (const entry of data) {
    if (isSeparator(entry)) separator = entry
    else if (isGroup(entry)) {
      const found = entry.items.map(item => ({ entry: item, score: scoreOf(itemOf(item)) })).filter(isMatch)
      const inOrder = rank && !isFalling(found) ? sortByScore(found) : found
      const [best] = inOrder
      if (best) add({ ...entry, items: inOrder.map(({ entry: item }) => item) }, best.score)
    } else {
      const score = scoreOf(itemOf(entry))
      if (score > 0) add(entry, score)
    }
  }
  return matches
}

const isMatch = ({ score }: { readonly score: number }) => score > 0

const isFalling = (matches: readonly { readonly score: number }[]) =>
  matches.every(({ score }, index) => index === 0 || score <= (matches[index - 1]?.score ?? score))

const sortByScore = <M extends { readonly score: number }>(matches: readonly M[]) =>
  matches.toSorted((a, b) => b.score - a.score)

function withSeparators<Item extends ListItem>(matches: readonly Match<ListDataEntry<Item>>[]): ListData<Item> {
  const entries: ListDataEntry<Item>[] = []
  for (const { entry, separator } of matches) {
    if (separator && entries.length > 0) entries.push(separator)
    entries.push(entry)
  }
  return entries
}

function scorerOf(query: string, trimmed: string, filter: ActiveFilter): (item: ListItem) => number {
  if (typeof filter === 'function') return item => Math.max(0, Number(filter(item, query)))
  const wanted = searchFold(trimmed)
  const matches = (text: string) => matchesFolded(searchFold(text), wanted, filter)
  return ({ label, keywords }) => (matches(label) || keywords?.some(matches) ? 1 : 0)
}

/** How a list reduces its data to a query, and tells whether an item that is only rendered matches it. */
export type ListFiltering = {
  data<Item extends ListItem>(
    data: ListData<Item>,
    query: string,
    filter: ListFilter | undefined,
    rank: boolean,
  ): ListData<Item>
  matches(item: ListItem, query: string, filter: ListFilter | undefined): boolean
}
export const filterByQuery: ListFiltering = {
  data: filterItems,
  matches: (item, query, filter) => matchScore(item, query, filter) > 0,
}
/** For lists that are never filtered. */
export const keepEveryItem: ListFiltering = { data: data => data, matches: () => true }
