/** Whether the pointer is on a scrollbar of the element that the event went to. */
export function isOnScrollbar({ clientX, clientY }: MouseEvent, target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false
  const { clientLeft, clientTop, clientWidth, clientHeight, ownerDocument } = target
  if (target === ownerDocument.documentElement) return clientX >= clientWidth || clientY >= clientHeight
  if (clientWidth === 0 && clientHeight === 0) return false
  const box = target.getBoundingClientRect()
  const x = clientX - box.left
  const y = clientY - box.top
  const style = getComputedStyle(target)
  const isInsideBorders =
    x >= parseFloat(style.borderLeftWidth) &&
    y >= parseFloat(style.borderTopWidth) &&
    x <= box.width - parseFloat(style.borderRightWidth) &&
    y <= box.height - parseFloat(style.borderBottomWidth)
  const isOnContent = x >= clientLeft && y >= clientTop && x < clientLeft + clientWidth && y < clientTop + clientHeight
  return isInsideBorders && !isOnContent
}
