import type { TextRange } from '../editor-adapter.ts'
import { isTokenHost } from './token-host.ts'
import { SENTINEL } from './token-html.ts'
import { ZERO_WIDTH_SPACE } from './token-value.ts'

type Position = readonly [node: Node, offset: number]
type DocumentRange = Pick<AbstractRange, 'startContainer' | 'startOffset' | 'endContainer' | 'endOffset' | 'collapsed'>

export const isSentinel = (node: Node | null): boolean => node instanceof HTMLBRElement && node.hasAttribute(SENTINEL)

/** The offset in the editor's value that a position in its document stands for. */
export function offsetAt(editor: HTMLElement, node: Node, offset: number, isRangeEnd = false): number {
  if (!editor.contains(node)) {
    return editor.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING ? lengthOf(editor) : 0
  }
  const host = hostAround(editor, node)
  // A selection that ends inside a token takes all of it.
  if (host) return startOf(editor, host) + (isRangeEnd || isPastLabel(host, node, offset) ? 1 : 0)
  const inside = node instanceof Text ? visibleLength(node.data.slice(0, offset)) : lengthOfChildren(node, offset)
  return startOf(editor, node) + inside
}

export function rangeIn(editor: HTMLElement, range: DocumentRange): TextRange {
  const start = offsetAt(editor, range.startContainer, range.startOffset)
  if (range.collapsed) return { start, end: start }
  const end = offsetAt(editor, range.endContainer, range.endOffset, true)
  return { start: Math.min(start, end), end: Math.max(start, end) }
}

/** The selected offsets, while the selection is in the editor. */
export function selectionIn(editor: HTMLElement): TextRange | undefined {
  const selection = editor.ownerDocument.getSelection()
  if (!selection?.rangeCount || !editor.contains(selection.anchorNode)) return undefined
  return rangeIn(editor, selection.getRangeAt(0))
}

/**
 * Selects offsets, unless they are selected already: the browser forgets things with every new selection. Gives whether
 * that moved the selection.
 */
export function selectIn(editor: HTMLElement, { start, end }: TextRange): boolean {
  const selection = editor.ownerDocument.getSelection()
  const from = positionAt(editor, start)
  const to = start === end ? from : positionAt(editor, end)
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
  const isSelected =
    range?.startContainer === from[0] &&
    range.startOffset === from[1] &&
    range.endContainer === to[0] &&
    range.endOffset === to[1]
  if (isSelected) return false
  // A backward selection keeps its direction.
  const isBackwards =
    range?.collapsed === false &&
    selection?.focusNode === range.startContainer &&
    selection.focusOffset === range.startOffset
  selection?.setBaseAndExtent(...(isBackwards ? to : from), ...(isBackwards ? from : to))
  return true
}

/** The offset of the selection's moving end. */
export function focusOffsetIn(editor: HTMLElement): number {
  const { focusNode, focusOffset = 0 } = editor.ownerDocument.getSelection() ?? {}
  return focusNode ? offsetAt(editor, focusNode, focusOffset) : 0
}

export const extendIn = (editor: HTMLElement, offset: number) =>
  editor.ownerDocument.getSelection()?.extend(...positionAt(editor, offset))

/** Whether the selection ends where the person can write: not inside a token, nor between one and its spaces. */
export function isWritable(editor: HTMLElement, selection: Selection): boolean {
  const { anchorNode, anchorOffset, focusNode, focusOffset, isCollapsed } = selection
  return isWritableAt(editor, anchorNode, anchorOffset) && (isCollapsed || isWritableAt(editor, focusNode, focusOffset))
}

function isWritableAt(editor: HTMLElement, node: Node | null, offset: number): boolean {
  if (!(node instanceof Text)) return !hostAround(editor, node)
  if (offset === 0 && isTokenHost(node.previousSibling)) return false
  return !(offset === node.length && isTokenHost(node.nextSibling)) && !hostAround(editor, node)
}

/** Where an offset lies in the document, as the renderer has drawn the editor. */
export function positionAt(editor: HTMLElement, offset: number): Position {
  let rest = offset
  for (let node = editor.firstChild; node; node = node.nextSibling) {
    const length = lengthOf(node)
    if (node instanceof Text && rest <= length) return [node, indexOfVisible(node.data, rest)]
    rest -= length
  }
  return [editor, editor.childNodes.length - (isSentinel(editor.lastChild) ? 1 : 0)]
}

/** The token host that the node is or lies in. */
export function hostAround(editor: HTMLElement, node: Node | null): HTMLElement | undefined {
  for (let inner = node; inner && inner !== editor; inner = inner.parentNode) if (isTokenHost(inner)) return inner
  return undefined
}

/** Where browsers put the caret when the person clicks to the right of a token. */
function isPastLabel(host: HTMLElement, node: Node, offset: number): boolean {
  const range = host.ownerDocument.createRange()
  range.setStart(node, offset)
  range.setEnd(host, 1)
  return range.toString() === ''
}

function lengthOf(node: Node): number {
  if (node instanceof Text) return visibleLength(node.data)
  if (isTokenHost(node)) return 1
  if (node instanceof HTMLBRElement) return isSentinel(node) ? 0 : 1
  return lengthOfChildren(node, node.childNodes.length)
}

function lengthOfChildren(node: Node, count: number): number {
  let length = 0
  let child = node.firstChild
  for (let index = 0; child && index < count; index++, child = child.nextSibling) length += lengthOf(child)
  return length
}

function startOf(editor: HTMLElement, node: Node): number {
  let start = 0
  for (let inner: Node | null = node; inner && inner !== editor; inner = inner.parentNode) {
    for (let earlier = inner.previousSibling; earlier; earlier = earlier.previousSibling) start += lengthOf(earlier)
  }
  return start
}

function visibleLength(text: string): number {
  let length = text.length
  for (let at = text.indexOf(ZERO_WIDTH_SPACE); at !== -1; at = text.indexOf(ZERO_WIDTH_SPACE, at + 1)) length--
  return length
}

/** The caret goes behind the space that keeps a place for it after a token: in front of it input methods fail. */
function indexOfVisible(text: string, count: number): number {
  let index = text.startsWith(ZERO_WIDTH_SPACE) ? 1 : 0
  for (let rest = count; rest > 0 && index < text.length; index++) if (text[index] !== ZERO_WIDTH_SPACE) rest--
  return index
}
