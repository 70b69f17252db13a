import { TOKEN_CHARACTER } from '../token-input/token-value.ts'
import type { TriggerBoundary, TriggerMatch, TriggerRule } from './trigger-rule.ts'

export type FoundTrigger = { readonly rule: number; readonly match: TriggerMatch }

const MAX_LENGTH = 50
const QUERY_CHARACTER = /[\p{L}\p{N}\p{M}_.-]/u
const WORD_START = new RegExp(`[\\s([{"'${TOKEN_CHARACTER}]`)

/** The nearest trigger before the caret whose query reaches to it; `start` is where the text stands in the editor. */
export function findTrigger(text: string, start: number, rules: readonly TriggerRule[]): FoundTrigger | undefined {
  const plain = normalizeFullwidth(text)
  const triggers = rules.map(({ char }) => normalizeFullwidth(char))
  const farthest = Math.max(0, text.length - triggerWindow(rules))
  for (let index = text.length - 1; index >= farthest; index--) {
    for (const [rule, trigger] of triggers.entries()) {
      const settings = rules[rule]
      if (!settings || !trigger || !plain.startsWith(trigger, index)) continue
      const from = index + trigger.length
      const isFound =
        isValidQuery(plain.slice(from), settings) && isTriggerBoundary(plain, index, start, settings.boundary)
      if (!isFound) continue
      const match = { trigger: settings.char, start: start + index, end: start + text.length, query: text.slice(from) }
      return { rule, match }
    }
    const character = characterAt(plain, index)
    const mayGoOn =
      triggers.some(trigger => trigger.includes(character)) ||
      rules.some(rule => (character === ' ' && rule.spaces) || patternOf(rule).test(character))
    if (!mayGoOn) return undefined
  }
  return undefined
}

/** How far back from the caret a trigger can stand. */
export const triggerWindow = (rules: readonly TriggerRule[]): number =>
  Math.max(0, ...rules.map(({ char, maxLength }) => (maxLength || MAX_LENGTH) + char.length)) + 1

/** Whether a query, in plain characters, is one of the rule's. */
export function isValidQuery(query: string, rule: TriggerRule): boolean {
  if (query.length > (rule.maxLength || MAX_LENGTH) || /^\s|\n/.test(query)) return false
  const pattern = patternOf(rule)
  let previous = ''
  let spaces = 0
  for (const character of query) {
    const isSpace = character === ' '
    if (isSpace ? !rule.spaces || previous === ' ' : !pattern.test(character)) return false
    if (isSpace) spaces++
    previous = character
  }
  const words = spaces + (previous === ' ' ? 0 : 1)
  return typeof rule.spaces !== 'number' || words <= rule.spaces
}

/** Whether a trigger may stand at the index of the text, which begins at `start` in the editor. */
export function isTriggerBoundary(text: string, index: number, start: number, boundary: TriggerBoundary = 'word') {
  if (boundary === 'anywhere' || start + index === 0) return true
  const before = text[index - 1]
  if (boundary === 'start' || before === undefined) return false
  return boundary === 'line' ? before === '\n' : WORD_START.test(before)
}

const FULLWIDTH = /[＠＃／＋：［]/g

/** Keyboards for East Asian languages type wide forms of the triggers. */
export const normalizeFullwidth = (text: string): string =>
  text.replace(FULLWIDTH, character => String.fromCharCode(character.charCodeAt(0) - 0xfee0))

/** The whole character of which a part stands at the index. */
function characterAt(text: string, index: number): string {
  const isSecondHalf = /[\uDC00-\uDFFF]/.test(text[index] ?? '')
  return String.fromCodePoint(text.codePointAt(isSecondHalf ? index - 1 : index) ?? 0)
}

const patterns = new WeakMap<RegExp, RegExp>()

/** Global and sticky expressions would remember where they stopped. */
function patternOf({ pattern = QUERY_CHARACTER }: TriggerRule): RegExp {
  const known = patterns.get(pattern) ?? new RegExp(pattern.source, pattern.flags.replace(/[gy]/g, ''))
  patterns.set(pattern, known)
  return known
}
