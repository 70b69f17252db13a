import type { TextRange } from '../editor-adapter.ts'
import { escapeHtml } from './token-html.ts'
import type { TokenInputApi } from './token-input-api.ts'
import { parseTokens, serializeTokens } from './token-text.ts'
import { sliceTokenValue, type TokenInputValue, tokensToText } from './token-value.ts'

const ENTITIES: { readonly [name: string]: string | undefined } = { quot: '"', amp: '&', lt: '<', gt: '>' }

/** Puts a range onto the clipboard, or into a drag: as token text for other token inputs, as text for everything else. */
export function writeTokens(data: DataTransfer, { start, end }: TextRange, { internal }: TokenInputApi) {
  const value = sliceTokenValue(internal.commits.latest(), start, end)
  const tokenText = serializeTokens(value, internal.codec())
  const label = tokensToText(value)
  data.setData('text/plain', internal.options().copy === 'label' ? label : tokenText)
  data.setData('text/html', `<span data-ui-tokens="${escapeHtml(tokenText)}">${escapeHtml(label)}</span>`)
}

/** What can be pasted or dropped; nothing when there is no text, such as with a picture. */
export function readTokens(data: DataTransfer | null, { internal }: TokenInputApi): TokenInputValue | undefined {
  const [, tokens] = /data-ui-tokens="([^"]*)"/.exec(data?.getData('text/html') ?? '') ?? []
  const text = tokens === undefined ? (data?.getData('text/plain') ?? '') : unescapeHtml(tokens)
  // Windows keeps its own line ends on the clipboard.
  const value = parseTokens(text.replace(/\r\n?/g, '\n'), internal.codec())
  return value.length > 0 ? value : undefined
}

const unescapeHtml = (html: string) =>
  html.replace(/&(?:#(\d{1,6})|(quot|amp|lt|gt));/g, (_, code?: string, name = '') =>
    code === undefined ? (ENTITIES[name] ?? '') : String.fromCodePoint(Number(code)),
  )
