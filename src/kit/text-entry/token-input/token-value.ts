/** An atomic piece of a text, such as a mention: shown by its label, standing for a typed value. */
export type Token = {
  /** Unique within one value. */
  readonly id: string
  readonly type: string
  readonly value: string
  readonly label: string
  /** Left out once the token is settled. */
  readonly status?: 'pending' | 'unresolved'
  /** Kept with the token and compared by identity. */
  readonly data?: unknown
}
/** A token before it is part of a value. */
export type NewToken = Omit<Token, 'id'> & { readonly id?: string }

/** Text mixed with tokens. In offsets a token counts as 1, a text as its length. */
export type TokenInputValue = readonly (string | Token)[]
/** What can be put into a value. */
export type TokenContent = string | NewToken | readonly (string | NewToken)[]

/** Gives the browser a place for the caret on either side of a token. It is never part of a value. */
export const ZERO_WIDTH_SPACE = '\u200B'
/** Stands for a token in plain text, so that the offsets are those of the value. */
export const TOKEN_CHARACTER = '\uFFFC'

let newestId = 0

/** Joins neighbouring texts, drops empty ones and gives every token an id of its own. */
export function normalizeTokenValue(content: readonly (string | NewToken)[]): TokenInputValue {
  for (const part of content) if (typeof part !== 'string') noteId(part.id)
  const seen = new Set<string>()
  const value: (string | Token)[] = []
  for (const part of content) {
    if (typeof part !== 'string') {
      const token = hasId(part) && !seen.has(part.id) ? part : { ...part, id: `t${++newestId}` }
      seen.add(token.id)
      value.push(token)
      continue
    }
    const text = part.includes(ZERO_WIDTH_SPACE) ? part.replaceAll(ZERO_WIDTH_SPACE, '') : part
    const last = value.at(-1)
    if (text && typeof last === 'string') value[value.length - 1] = last + text
    else if (text) value.push(text)
  }
  return value
}

const hasId = (token: NewToken): token is Token => token.id !== undefined

/** Ids that are made later never meet one that is in use. */
function noteId(id: string | undefined) {
  if (id && /^t\d{1,15}$/.test(id)) newestId = Math.max(newestId, Number(id.slice(1)))
}

export function assertTokenValue(value: unknown): asserts value is readonly (string | NewToken)[] {
  if (Array.isArray(value) && value.every(part => typeof part === 'string' || isToken(part))) return
  throw new TypeError(
    "A token input's value is a list of text and tokens, each token with a type, a value and a label.",
  )
}

function isToken(part: unknown): boolean {
  if (typeof part !== 'object' || part === null) return false
  const { type, value, label }: { type?: unknown; value?: unknown; label?: unknown } = part
  return typeof type === 'string' && typeof value === 'string' && typeof label === 'string'
}

const lengthOf = (part: string | Token) => (typeof part === 'string' ? part.length : 1)

export const tokenValueLength = (value: TokenInputValue): number =>
  value.reduce((length, part) => length + lengthOf(part), 0)

export const tokenPlainText = (value: TokenInputValue): string =>
  value.map(part => (typeof part === 'string' ? part : TOKEN_CHARACTER)).join('')

/** What a person reads. */
export const tokensToText = (value: TokenInputValue): string =>
  value.map(part => (typeof part === 'string' ? part : part.label)).join('')

export const tokensIn = (value: TokenInputValue): readonly Token[] => value.filter(part => typeof part !== 'string')

export function sliceTokenValue(value: TokenInputValue, start: number, end = Infinity): TokenInputValue {
  const slice: (string | Token)[] = []
  let offset = 0
  for (const part of value) {
    const from = start - offset
    const to = end - offset
    if (typeof part === 'string') slice.push(part.slice(Math.max(0, from), Math.max(0, to)))
    else if (from <= 0 && to > 0) slice.push(part)
    offset += lengthOf(part)
  }
  return normalizeTokenValue(slice)
}

export const spliceTokenValue = (
  value: TokenInputValue,
  { start, end }: { readonly start: number; readonly end: number },
  content: readonly (string | NewToken)[],
): TokenInputValue =>
  normalizeTokenValue([...sliceTokenValue(value, 0, start), ...content, ...sliceTokenValue(value, end)])

export function tokenAtOffset(value: TokenInputValue, offset: number): Token | undefined {
  let start = 0
  for (const part of value) {
    if (start > offset) return undefined
    if (start === offset && typeof part !== 'string') return part
    start += lengthOf(part)
  }
  return undefined
}

/** The tokens that are in the previous value and no longer in the next. */
export function removedTokens(previous: TokenInputValue, next: TokenInputValue): readonly Token[] {
  const kept = new Set(tokensIn(next).map(({ id }) => id))
  return tokensIn(previous).filter(({ id }) => !kept.has(id))
}

export const sameTokenValue = (a: TokenInputValue, b: TokenInputValue): boolean =>
  a === b || (a.length === b.length && a.every((part, index) => samePart(part, b[index])))

function samePart(a: string | Token, b: string | Token | undefined): boolean {
  if (a === b) return true
  if (typeof a === 'string' || typeof b === 'string' || !b) return false
  return (
    a.id === b.id &&
    a.type === b.type &&
    a.value === b.value &&
    a.label === b.label &&
    a.status === b.status &&
    Object.is(a.data, b.data)
  )
}
