import { escapeRegExp } from './escape-reg-exp.ts'

/** Ends a mentioned name: `@ann.` at the end of a sentence names Ann, `@ann.b` and `@anna` don't. */
export const MENTION_BOUNDARY = String.raw`(?!\.?[\p{L}\p{N}_-])`

export const mentionsName = (name: string, text: string): boolean =>
  text.includes('@') && new RegExp(`@${escapeRegExp(name)}${MENTION_BOUNDARY}`, 'iu').test(text)

/** Finds mentions of any of the names; of two that begin alike the longer one. */
export function mentionPattern(names: readonly string[]): RegExp {
  const longestFirst = names.filter(Boolean).toSorted((one, other) => other.length - one.length)
  return new RegExp(`@(?:${longestFirst.map(escapeRegExp).join('|')})${MENTION_BOUNDARY}`, 'giu')
}
