import { isSentinel } from './editor-positions.ts'
import { isTokenHost } from './token-host.ts'
import type { Token } from './token-value.ts'

/**
 * What the editor's children show now; the function knows the token of a host. An empty text stands beside whatever the
 * browser drew in its own way.
 */
export function readEditor(
  editor: HTMLElement,
  tokenOf: (host: HTMLElement) => Token | undefined,
): readonly (string | Token)[] {
  const parts: (string | Token)[] = []
  const readChildren = (parent: Node, isInLine: boolean) => {
    for (let node = parent.firstChild; node; node = node.nextSibling) {
      if (node instanceof Text) parts.push(node.data)
      else if (isTokenHost(node)) parts.push(tokenOf(node) ?? '')
      else if (node.nodeName === 'BR') {
        // The last one of a block only holds its line open.
        const isBreak = node.nextSibling !== null || !(parent === editor || isBlock(parent))
        if (!isSentinel(node)) parts.push(isBreak ? '\n' : '', '')
      } else {
        // Browsers put lines into blocks of their own when they split one.
        const isLine = isBlock(node)
        parts.push(isLine && (isInLine || node !== parent.firstChild) ? '\n' : '', '')
        readChildren(node, isInLine || isLine)
      }
    }
  }
  readChildren(editor, false)
  return parts
}

const isBlock = ({ nodeName }: Node) => nodeName === 'DIV' || nodeName === 'P'
