import { searchFold } from '#kit/behaviours/fold-text.ts'

/** What a query is about when it begins with one of these. */
export const sigils = [
  { sign: '#', family: 'text' },
  { sign: '!', family: 'voice' },
  { sign: '@', family: 'people' },
  { sign: '*', family: 'servers' },
  { sign: '>', family: 'actions' },
] as const
export type Family = (typeof sigils)[number]['family']

export const familyOf = (query: string): Family | undefined => sigils.find(({ sign }) => query.startsWith(sign))?.family

/** What is looked for, without the sigil. */
export const wordsOf = (query: string): string => query.slice(familyOf(query) ? 1 : 0).trim()

/** How well an entry fits a query: 1 is best, 0 no match. The first keyword is the entry's name. */
export function switcherScore(query: string, [first = '', ...others]: readonly string[]): number {
  const wanted = searchFold(wordsOf(query))
  const name = searchFold(first)
  if (!wanted || name === wanted) return 1
  if (name.startsWith(wanted)) return 0.9
  if (name.split(/[\s._-]/).some(word => word.startsWith(wanted))) return 0.8
  if (name.includes(wanted)) return 0.6
  if (others.some(word => searchFold(word).includes(wanted))) return 0.3
  return holdsInOrder(name, wanted) ? 0.1 : 0
}

/** The entries that fit, best first. Equally good ones stay in order. */
export function rankEntries<Entry extends { readonly keywords: readonly string[] }>(
  entries: readonly Entry[],
  query: string,
): readonly Entry[] {
  if (!query) return entries
  return entries
    .map(entry => ({ entry, score: switcherScore(query, entry.keywords) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .map(({ entry }) => entry)
}

function holdsInOrder(text: string, characters: string): boolean {
  let from = 0
  for (const character of characters) {
    const index = text.indexOf(character, from)
    if (index < 0) return false
    from = index + character.length
  }
  return true
}
