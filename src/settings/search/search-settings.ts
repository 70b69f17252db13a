import type { SettingsPageEntry } from '../dialog/settings-pages.ts'
import type { SettingsSearchEntry } from './settings-index.ts'

export type SettingsSearchHit = {
  readonly page: string
  readonly label: string
  readonly anchor?: string
  /** Where it stands. */
  readonly meta?: string
}

/** A hit with the texts that are searched, from its label to all that is said about it. */
type SearchItem = {
  readonly hit: SettingsSearchHit
  readonly labelText: string
  readonly directText: string
  readonly fullText: string
}

/** The best first; those that match alike keep the order of the lists, pages before their settings. */
export function searchSettings(
  pages: readonly SettingsPageEntry[],
  entries: readonly SettingsSearchEntry[],
  text: string,
): readonly SettingsSearchHit[] {
  const query = normalizeSearchText(text)
  if (query === '') return []
  return buildSearchItems(pages, entries)
    .flatMap(item => {
      const rank = rankSearchItem(item, query)
      return rank === undefined ? [] : { rank, hit: item.hit }
    })
    .toSorted((one, other) => one.rank - other.rank)
    .map(({ hit }) => hit)
}

/** Typed and printed characters are the same here. */
export const normalizeSearchText = (text: string): string =>
  text
    .toLowerCase()
    .replaceAll('&', ' and ')
    .replaceAll('’', "'")
    .replaceAll(/[–—]/g, '-')
    .replaceAll(/\s+/g, ' ')
    .trim()

function buildSearchItems(
  pages: readonly SettingsPageEntry[],
  entries: readonly SettingsSearchEntry[],
): readonly SearchItem[] {
  const pageById = new Map(pages.map(page => [page.id, page]))
  /** Those that are called like their page: one hit stands for both. */
  const merged = new Map<string, SettingsSearchEntry>()
  const others: SearchItem[] = []
  for (const entry of entries) {
    const page = pageById.get(entry.page)
    if (!page) continue
    if (!merged.has(page.id) && normalizeSearchText(entry.label) === normalizeSearchText(page.label))
      merged.set(page.id, entry)
    else others.push(entrySearchItem(entry, page))
  }
  return [...pages.map(page => pageSearchItem(page, merged.get(page.id))), ...others]
}

function pageSearchItem(page: SettingsPageEntry, entry?: SettingsSearchEntry): SearchItem {
  const text = joined(page.label, page.keywords, entry?.keywords)
  return {
    hit: { page: page.id, label: page.label, anchor: entry?.anchor, meta: page.group },
    labelText: normalizeSearchText(page.label),
    directText: text,
    fullText: text,
  }
}

const entrySearchItem = (entry: SettingsSearchEntry, page: SettingsPageEntry): SearchItem => ({
  hit: { page: entry.page, label: entry.label, anchor: entry.anchor, meta: page.label },
  labelText: normalizeSearchText(entry.label),
  directText: joined(entry.label, entry.keywords),
  fullText: joined(entry.label, entry.keywords, page.label, page.keywords),
})

const joined = (...parts: readonly (string | undefined)[]) => normalizeSearchText(parts.join(' '))

/** The lower, the better; nothing for what doesn't match. Words also match inside of longer ones. */
function rankSearchItem({ labelText, directText, fullText }: SearchItem, query: string): number | undefined {
  const words = query.split(' ')
  const hasAll = (text: string) => words.every(word => text.includes(word))
  if (!hasAll(fullText)) return undefined
  if (labelText === query) return 0
  if (labelText.startsWith(query)) return 1
  if (hasAll(labelText)) return 2
  return hasAll(directText) ? 3 : 4
}
