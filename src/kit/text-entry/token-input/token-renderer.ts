import { injectStyles } from '#kit/core/parts/inject-styles.ts'
import type { CaretRect, TextRange } from '../editor-adapter.ts'
import { caretRectIn } from './editor-caret-rect.ts'
import { extendIn, focusOffsetIn, hostAround, isSentinel, offsetAt, selectIn, selectionIn } from './editor-positions.ts'
import { readEditor } from './read-editor.ts'
import { createTokenHost, showToken, showTokenLabel, type TokenHost } from './token-host.ts'
import { type DescribeToken, renderSegments, type Segments, SENTINEL } from './token-html.ts'
import { normalizeTokenValue, sameTokenValue, type Token, type TokenInputValue, tokensIn } from './token-value.ts'

export type RendererOptions = {
  readonly describe: DescribeToken
  /** The page draws the tokens itself. */
  readonly customContent: () => boolean
  /** Called when token hosts came or went, or show another token. */
  readonly onHosts: () => void
}
export type TokenRenderer = ReturnType<typeof createTokenRenderer>

/** Draws values into an editor, reusing what stands there, so that the caret and the browser's state survive. */
export function createTokenRenderer(editor: HTMLElement, { describe, customContent, onHosts }: RendererOptions) {
  const document = editor.ownerDocument
  const hosts = new Map<string, TokenHost>()
  let haveChanged = false
  /** What was read since the last drawing: mostly what is to be drawn next. */
  let shown: readonly (string | Token)[] | undefined

  const hostOf = (token: Token): TokenHost => {
    const known = hosts.get(token.id)
    if (known?.token === token) return known
    const host = known ?? createTokenHost(document, token)
    hosts.set(token.id, host)
    haveChanged = true
    showToken(host, token, describe)
    showTokenLabel(host, customContent())
    return host
  }

  const render = (value: TokenInputValue) => {
    const segments = renderSegments(value)
    const { parts, isOpen } = segments
    const isShown = shown?.length === parts.length && parts.every((part, index) => part === shown?.[index])
    shown = undefined
    if (!isShown || isSentinel(editor.lastChild) !== isOpen) draw(segments)
    forgetHosts(value)
    if (haveChanged) onHosts()
    haveChanged = false
  }
  const draw = ({ parts, isOpen }: Segments) => {
    let cursor: ChildNode | null = editor.firstChild
    const place = (node: ChildNode) => {
      if (cursor === node) cursor = node.nextSibling
      else editor.insertBefore(node, cursor)
    }
    for (const part of parts) {
      if (typeof part !== 'string') place(hostOf(part).element)
      else if (cursor instanceof Text) {
        if (cursor.data !== part) cursor.data = part
        cursor = cursor.nextSibling
      } else place(document.createTextNode(part))
    }
    if (isOpen) {
      if (cursor && isSentinel(cursor)) cursor = cursor.nextSibling
      else place(createSentinel(document))
    }
    while (cursor) {
      const next: ChildNode | null = cursor.nextSibling
      cursor.remove()
      cursor = next
    }
  }

  const forgetHosts = (value: TokenInputValue) => {
    const tokens = tokensIn(value)
    if (hosts.size === tokens.length) return
    const ids = new Set(tokens.map(({ id }) => id))
    for (const id of hosts.keys()) if (!ids.has(id)) hosts.delete(id)
    haveChanged = true
  }

  return {
    render,
    read: (): readonly (string | Token)[] => {
      shown = readEditor(editor, element => {
        const host = hosts.get(element.getAttribute('data-token-id') ?? '')
        // A copy that the browser made of a host is no token.
        return host?.element === element ? host.token : undefined
      })
      return shown
    },
    /** What a person typed into the painted HTML before the renderer came. */
    typedBeforeBind: (painted: TokenInputValue): TokenInputValue | undefined => {
      if (!editor.firstChild || editor.querySelector('[data-token-id]')) return undefined
      const tokens = tokensIn(painted)
      const typed = normalizeTokenValue(readEditor(editor, ({ dataset }) => tokens[Number(dataset.tokenIndex)]))
      return sameTokenValue(typed, painted) ? undefined : typed
    },
    selection: () => selectionIn(editor),
    select: (range: TextRange) => selectIn(editor, range),
    focusOffset: () => focusOffsetIn(editor),
    extendTo: (offset: number) => extendIn(editor, offset),
    rectAt: (offset: number): CaretRect | undefined => caretRectIn(editor, offset),
    offsetAt: (node: Node, offset: number) => offsetAt(editor, node, offset),
    inHost: (node: Node | null) => hostAround(editor, node) !== undefined,
    hosts: (): readonly { readonly id: string; readonly token: Token; readonly host: HTMLElement }[] =>
      Array.from(hosts, ([id, { token, content }]) => ({ id, token, host: content })),
    markSelected: (ids: readonly string[]) =>
      hosts.forEach(({ element }, id) => element.toggleAttribute('data-selected', ids.includes(id))),
    showLabels: () => hosts.forEach(host => showTokenLabel(host, customContent())),
    destroy: () => {
      hosts.clear()
      onHosts()
    },
  }
}

export const injectEditorStyle = (document: Document) =>
  injectStyles(
    document,
    'ui-sdk-token-input',
    '@layer ui-sdk { :where([data-slot="token-input-editor"]) { white-space: pre-wrap; overflow-wrap: anywhere } ' +
      // A box of its own, which isn't laid out again with every letter beside it.
      ':where([data-slot="token-input-host"]) { display: inline-block; position: relative; user-select: all } }',
  )

function createSentinel(document: Document) {
  const sentinel = document.createElement('br')
  sentinel.setAttribute(SENTINEL, '')
  return sentinel
}
