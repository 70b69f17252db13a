import { type NewToken, normalizeTokenValue, type Token, type TokenInputValue } from './token-value.ts'

/** How a value with tokens is written as one text, and read again. */
export type TokenCodec = {
  readonly format: (token: Token) => string
  readonly parse: (text: string) => readonly (string | NewToken)[]
  /** Keeps text from being read as a token; gets the token that follows the text. */
  readonly escape?: (text: string, following?: Token) => string
}

const OPENING = '[@'
const LABEL = /(?:\\[^]|[^\\\]])*/y
const REST = /\]\(([\w-]+):((?:\\[^]|[^\\()])*)\)/y

/** Writes a token as "[@label](type:value)". A backslash takes the meaning of the character after it away. */
export const tokenCodec = {
  format: ({ type, value, label }) =>
    `[@${label.replace(/[\\[\]]/g, '\\$&')}](${type}:${value.replace(/[\\()]/g, '\\$&')})`,
  escape: (text, following) => {
    // Backslashes count only where a token could begin after them.
    const escaped = text.replace(/(?<!\\)(\\*)\[@/g, '$1$1\\[@')
    return following ? escaped.replace(/(?<!\\)\\+$/, '$&$&') : escaped
  },
  parse: readTokenText,
} satisfies TokenCodec

export const serializeTokens = (value: TokenInputValue, codec: TokenCodec = tokenCodec): string =>
  value
    .map((part, index) => {
      if (typeof part !== 'string') return codec.format(part)
      const next = value[index + 1]
      return codec.escape?.(part, typeof next === 'string' ? undefined : next) ?? part
    })
    .join('')

export const parseTokens = (text: string, codec: TokenCodec = tokenCodec): TokenInputValue =>
  normalizeTokenValue(codec.parse(text))

function readTokenText(text: string): TokenInputValue {
  const parts: (string | NewToken)[] = []
  let position = 0
  /** Openings before it begin no token. */
  let literalUntil = 0
  for (let at = text.indexOf(OPENING); at !== -1; at = text.indexOf(OPENING, position)) {
    let backslashes = 0
    while (at - backslashes > position && text[at - backslashes - 1] === '\\') backslashes++
    parts.push(text.slice(position, at - backslashes), '\\'.repeat(backslashes >> 1))
    position = at + OPENING.length

    const isLiteral = backslashes % 2 === 1 || position <= literalUntil
    const { token, end } = isLiteral ? { end: literalUntil } : readToken(text, position)
    parts.push(token ?? OPENING)
    if (token) position = end
    else literalUntil = end
  }
  parts.push(text.slice(position))
  return normalizeTokenValue(parts)
}

/** Reads what follows the opening of a token; without one, `end` is where the label would have ended. */
function readToken(text: string, position: number): { readonly token?: NewToken; readonly end: number } {
  const [label = ''] = matchAt(LABEL, text, position)
  const end = position + label.length
  const [rest, type, value] = matchAt(REST, text, end)
  if (rest === undefined || type === undefined || value === undefined) return { end }
  return { token: { type, value: unescape(value), label: unescape(label) }, end: end + rest.length }
}

function matchAt(pattern: RegExp, text: string, position: number): readonly string[] {
  pattern.lastIndex = position
  return pattern.exec(text) ?? []
}

const unescape = (text: string) => text.replace(/\\([^])/g, '$1')
