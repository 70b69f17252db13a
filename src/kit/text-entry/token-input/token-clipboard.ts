import type { TextRange } from '../editor-adapter.ts'
import { escapeHtml } from './token-html.ts'
import type { TokenInputApi } from './token-input-api.ts'
import { parseTokens, serializeTokens } from './token-text.ts'
import { sliceTokenValue, type TokenInputValue, tokensToText } from './token-value.ts'

/** Puts a range onto the clipboard, or into a drag: as token text for other token inputs, as text for everything else. */
export function writeTokens(data: DataTransfer, { start, end }: TextRange, { internal }: TokenInputApi) {
  const value = sliceTokenValue(internal.commits.latest(), start, end)
  const tokenText = serializeTokens(value, internal.codec())
  const label = tokensToText(value)
  data.setData('text/plain', internal.options().copy === 'label' ? label : tokenText)
  const html = escapeHtml(label).replace(/\t+/g, '<span style="white-space:pre">$&</span>').replaceAll('\n', '<br>')
  data.setData('text/html', `<span data-ui-tokens="${escapeHtml(tokenText)}">${html}</span>`)
}

/** What can be pasted or dropped; nothing when there is no text, such as with a picture. */
export function readTokens(data: DataTransfer | null, { internal }: TokenInputApi): TokenInputValue | undefined {
  const text = tokenTextIn(data?.getData('text/html') ?? '') ?? data?.getData('text/plain') ?? ''
  // Windows keeps its own line ends on the clipboard.
  const value = parseTokens(text.replace(/\r\n?/g, '\n'), internal.codec())
  return value.length > 0 ? value : undefined
}

/** The token text that the HTML stands for; nothing when tokens are only a part of it, as in a letter that quotes them. */
function tokenTextIn(html: string): string | undefined {
  if (!html.includes('data-ui-tokens')) return undefined
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const tokens = body.querySelector('[data-ui-tokens]')
  const isAlone = tokens?.textContent.trim() === body.textContent.trim()
  return (isAlone && tokens?.getAttribute('data-ui-tokens')) || undefined
}
