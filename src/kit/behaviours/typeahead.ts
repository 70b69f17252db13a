import { typeaheadFold } from './fold-text.ts'

const RESET_MS = 500

/** Finds the item that typing on a list leads to: its index, or -1. Items with an empty label are out of reach. */
export type Typeahead = {
  (key: string, labels: readonly string[], current: number): number
  readonly reset: () => void
  /** Whether letters were typed a moment ago, so that a space belongs to them. */
  readonly active: () => boolean
}

/** Gathers what is typed in quick succession; the same letter again and again cycles through its items. */
export function createTypeahead(timeout = RESET_MS): Typeahead {
  let typed = ''
  let last = ''
  let isRepeating = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const reset = () => {
    clearTimeout(timer)
    typed = ''
    last = ''
    isRepeating = false
  }
  const search = (key: string, labels: readonly string[], current: number) => {
    if (!isCharacter(key) || (key === ' ' && !typed)) return -1
    clearTimeout(timer)
    timer = setTimeout(reset, timeout)
    const character = typeaheadFold(key) || key
    isRepeating = character === last && (isRepeating || typed.length === character.length)
    last = character
    typed += character
    const isFresh = typed.length === character.length
    const found = findLabel(labels, typed, isFresh ? current + 1 : current)
    return found < 0 && isRepeating ? findLabel(labels, character, current + 1) : found
  }
  return Object.assign(search, { reset, active: () => typed !== '' })
}

/** Whether the key types a character. */
export const isPrintableKey = (event: KeyboardEvent): boolean =>
  isCharacter(event.key) && !event.ctrlKey && !event.metaKey && !event.altKey

/** Other keys have names, such as "Enter". */
const isCharacter = (key: string) => /^.$/u.test(key)

/** Looks at every label once, from the given index on and round the end. */
function findLabel(labels: readonly string[], start: string, from: number): number {
  for (let step = 0; step < labels.length; step++) {
    const index = (Math.max(from, 0) + step) % labels.length
    const label = labels[index]
    if (label && typeaheadFold(label).startsWith(start)) return index
  }
  return -1
}
