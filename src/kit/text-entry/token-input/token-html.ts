import { type Token, type TokenInputValue, tokensIn, ZERO_WIDTH_SPACE } from './token-value.ts'

/** The last `br` of an editor: it makes room for the caret after a final token or line break. */
export const SENTINEL = 'data-ui-sentinel'
export const HOST_SLOT = 'token-input-host'
export const DESCRIPTION_SLOT = 'token-input-token-label'
export const DESCRIPTION_STYLE =
  'position:absolute;width:1px;height:1px;margin:-1px;padding:0;border:0;overflow:hidden;clip-path:inset(50%);white-space:nowrap'

export type DescribeToken = (token: Token) => string
export type Segments = {
  readonly parts: readonly (string | Token)[]
  /** A sentinel follows the last part. */
  readonly isOpen: boolean
}

/** What an editor shows: the value, with a place for the caret on both sides of every token. */
export function renderSegments(value: TokenInputValue): Segments {
  const parts: (string | Token)[] = []
  let text = ''
  for (const part of value) {
    if (typeof part === 'string') text += part
    else {
      parts.push(text + ZERO_WIDTH_SPACE, part)
      text = ZERO_WIDTH_SPACE
    }
  }
  if (text) parts.push(text)
  const last = value.at(-1)
  return { parts, isOpen: last !== undefined && (typeof last !== 'string' || last.endsWith('\n')) }
}

/** The editor's content as HTML, for what is painted before the editor works. */
export function tokensToHtml(value: TokenInputValue, describe: DescribeToken): string {
  const tokens = tokensIn(value)
  const { parts, isOpen } = renderSegments(value)
  const html = parts.map(part =>
    typeof part === 'string' ? escapeHtml(part) : hostHtml(part, tokens.indexOf(part), describe),
  )
  return html.join('') + (isOpen ? `<br ${SENTINEL}="">` : '')
}

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`)

const hostHtml = (token: Token, index: number, describe: DescribeToken) =>
  `<span contenteditable="false" spellcheck="false" data-slot="${HOST_SLOT}" data-token-index="${index}"` +
  ` data-token-type="${escapeHtml(token.type)}"><span>${escapeHtml(token.label)}</span>` +
  `<span data-slot="${DESCRIPTION_SLOT}" style="${DESCRIPTION_STYLE}"> ${escapeHtml(describe(token))}</span></span>`
