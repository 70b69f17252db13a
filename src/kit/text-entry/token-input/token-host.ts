import { DESCRIPTION_SLOT, DESCRIPTION_STYLE, type DescribeToken, HOST_SLOT } from './token-html.ts'
import type { Token } from './token-value.ts'

/** The element that shows one token inside an editor. */
export type TokenHost = {
  token: Token
  readonly element: HTMLElement
  /** Where the page may draw the token itself. */
  readonly content: HTMLElement
  readonly description: HTMLElement
  readonly label: Text
}

/** Asked for every node of an editor with every letter: the name rules most of them out. */
export const isTokenHost = (node: Node | null): node is HTMLElement =>
  node?.nodeName === 'SPAN' && node instanceof Element && node.getAttribute('data-slot') === HOST_SLOT

export function createTokenHost(document: Document, token: Token): TokenHost {
  const element = document.createElement('span')
  const content = element.appendChild(document.createElement('span'))
  const description = element.appendChild(document.createElement('span'))
  element.setAttribute('data-token-id', token.id)
  element.setAttribute('contenteditable', 'false')
  element.setAttribute('spellcheck', 'false')
  element.setAttribute('data-slot', HOST_SLOT)
  description.setAttribute('data-slot', DESCRIPTION_SLOT)
  description.style.cssText = DESCRIPTION_STYLE
  return { token, element, content, description, label: document.createTextNode('') }
}

export function showToken(host: TokenHost, token: Token, describe: DescribeToken) {
  host.token = token
  const { element, label, description } = host
  element.setAttribute('data-token-type', token.type)
  element.toggleAttribute('data-pending', token.status === 'pending')
  element.toggleAttribute('data-unresolved', token.status === 'unresolved')
  label.data = token.label
  description.textContent = ` ${describe(token)}`
}

/** The kit's own label gives way to what the page draws. */
export function showTokenLabel({ content, label }: TokenHost, isCustom: boolean) {
  if (isCustom) label.remove()
  else if (!label.parentNode) content.prepend(label)
}
