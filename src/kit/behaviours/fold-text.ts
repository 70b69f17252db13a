import { browserLocale } from './locale.ts'

/** Makes texts comparable. An offset into a folded text is the same offset into the text itself. */
export type Folder = { readonly locale: string | undefined; readonly fold: (text: string) => string }

const MAX_TEXTS = 50_000
const LETTERS = Array.from('abcdefghijklmnopqrstuvwxyz')
const ASCII = /^\p{ASCII}*$/u
/** Runs of plain text, and every other character by itself. */
const PIECES = /\p{ASCII}+|\P{ASCII}/gu
const DIACRITICS = /\p{Diacritic}/gu
const LATIN = /^\p{Script=Latin}$/u
/** Languages with rules of their own for the case of i. */
const OWN_CASE = /^(tr|az|lt)\b/i

export function foldText(locale: string | undefined): Folder {
  const lower =
    locale && OWN_CASE.test(locale)
      ? (text: string) => text.toLocaleLowerCase(locale)
      : (text: string) => text.toLowerCase()
  const collator = new Intl.Collator(locale, { sensitivity: 'base', usage: 'search' })
  const characters = new Map<string, string>()
  const texts = new Map<string, string>()

  const foldCharacter = (character: string): string => {
    const lowered = lower(character)
    const bare = character.normalize('NFD').replace(DIACRITICS, '').toLowerCase()
    const isPlain = bare.length === character.length && bare !== lowered && collator.compare(bare, character) === 0
    if (isPlain) return bare
    // Letters such as ø have no diacritic that could be taken off.
    const letter =
      character.length === 1 && LATIN.test(character)
        ? LETTERS.find(plain => collator.compare(plain, character) === 0)
        : undefined
    return letter ?? (lowered.length === character.length ? lowered : character)
  }
  const foldPiece = (piece: string) => {
    if (ASCII.test(piece)) return lower(piece)
    const known = characters.get(piece)
    if (known !== undefined) return known
    const folded = foldCharacter(piece)
    characters.set(piece, folded)
    return folded
  }
  return {
    locale,
    fold: text => {
      const known = texts.get(text)
      if (known !== undefined) return known
      if (texts.size > MAX_TEXTS) texts.clear()
      const folded = ASCII.test(text) ? lower(text) : text.replace(PIECES, foldPiece)
      texts.set(text, folded)
      return folded
    },
  }
}

let pageFolder: Folder | undefined
let version = 0
let isListening = false

/** Folds by the rules of the browser's language. */
export function pageFold(text: string): string {
  pageFolder ??= foldText(browserLocale())
  if (!isListening && typeof window !== 'undefined') {
    isListening = true
    window.addEventListener('languagechange', () => {
      pageFolder = undefined
      version++
    })
  }
  return pageFolder.fold(text)
}

/** Folds a text that is searched: letters whose marks were typed as characters of their own count as single ones. */
export const searchFold = (text: string): string => pageFold(composed(text))

/** The text with its letters and marks joined, as most texts are written. */
export const composed = (text: string): string => (ASCII.test(text) ? text : text.normalize())

/** Changes when folded texts are no longer valid. */
export const foldingVersion = () => version

/** Folds a text and takes the blanks off its ends. */
export function typeaheadFold(text: string): string {
  const folded = searchFold(text)
  const isTidy = isVisible(folded.charCodeAt(0)) && isVisible(folded.charCodeAt(folded.length - 1))
  return isTidy ? folded : folded.trim()
}

const isVisible = (code: number) => code > 32 && code < 127
