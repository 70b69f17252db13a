import type { CaretRect } from '../editor-adapter.ts'
import { positionAt } from './editor-positions.ts'
import { isTokenHost } from './token-host.ts'

/** Where the caret stands, or would stand, at an offset of the editor. */
export function caretRectIn(editor: HTMLElement, offset: number): CaretRect | undefined {
  if (!editor.isConnected) return undefined
  const [node, index] = positionAt(editor, offset)
  const range = editor.ownerDocument.createRange()
  range.setStart(node, index)
  range.collapse(true)
  const { left, top, height } = range.getBoundingClientRect()
  if (height > 0) return caret(left, top, height)

  const isText = node instanceof Text
  if (isText && node.data[index - 1] === '\n') {
    // An empty line stands where the line break or the sentinel that ends it does.
    if (index < node.length) range.setEnd(node, index + 1)
    const end = index < node.length ? range : node.nextElementSibling
    if (end) return leftEdge(end)
  }
  if (isText && index > 0) {
    range.setStart(node, index - 1)
    return rightEdge(range)
  }
  const before = isText ? node.previousSibling : (node.childNodes[index - 1] ?? null)
  return isTokenHost(before) ? rightEdge(before) : contentCorner(editor)
}

const caret = (x: number, y: number, height: number) => ({ x, y, width: 0, height })

function leftEdge(box: Range | Element): CaretRect {
  const { left, top, height } = box.getBoundingClientRect()
  return caret(left, top, height)
}

function rightEdge(box: Range | Element): CaretRect {
  const { right, top, height } = box.getBoundingClientRect()
  return caret(right, top, height)
}

function contentCorner(editor: HTMLElement): CaretRect {
  const style = getComputedStyle(editor)
  const { left, top } = editor.getBoundingClientRect()
  const x = left + parseFloat(style.paddingLeft) + parseFloat(style.borderLeftWidth)
  const y = top + parseFloat(style.paddingTop) + parseFloat(style.borderTopWidth)
  // A normal line is as high as the font asks; most ask for about this much.
  return caret(x, y, parseFloat(style.lineHeight) || parseFloat(style.fontSize) * 1.2)
}
