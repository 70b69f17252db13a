import { searchFold } from '#kit/behaviours/fold-text.ts'

/** A text as it compares with others: in small letters, without accents. */
export const folded = (text: string): string => searchFold(text.replace(/[ßẞ]/g, 'ss'))

/** Whether two names are the same to a reader. */
export const isSameName = (a: string | undefined, b: string | undefined): boolean =>
  a !== undefined && b !== undefined && folded(a.trim()) === folded(b.trim())

/** The items of that name. Some show a count after it, such as "Attention 3". */
export function itemsNamed<Item extends { readonly label: string }>(items: readonly Item[] = [], name: string): Item[] {
  const named = items.filter(({ label }) => isSameName(label, name))
  return named.length > 0 ? named : items.filter(({ label }) => isSameName(label.replace(/\s\d+\b.*$/, ''), name))
}

/** Whether the words stand in the text, one after the other and each as a whole. */
export function holdsWords(text: string, words: string): boolean {
  const sought = wordsOf(words)
  return sought !== '  ' && wordsOf(text).includes(sought)
}

const wordsOf = (text: string) =>
  ` ${folded(text)
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim()} `
