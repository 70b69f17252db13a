/** Whether a mouse press there would select text. */
export function isPointerOverText({ target, clientX: x, clientY: y }: PointerEvent): boolean {
  const document = target instanceof Node ? target.ownerDocument : null
  const node = document && textNodeAt(document, x, y)
  if (!node || !isSelectable(node)) return false
  const range = document.createRange()
  range.selectNodeContents(node)
  return [...range.getClientRects()].some(
    ({ left, right, top, bottom }) => x >= left && x <= right && y >= top && y <= bottom,
  )
}

function textNodeAt(document: Document, x: number, y: number): Text | undefined {
  const node = document.caretPositionFromPoint(x, y)?.offsetNode
  return node instanceof Text ? node : undefined
}

function isSelectable(node: Text): boolean {
  for (let element = node.parentElement; element; element = element.parentElement) {
    const selection = getComputedStyle(element).getPropertyValue('-webkit-user-select')
    if (selection !== 'auto') return selection !== 'none'
  }
  return true
}
