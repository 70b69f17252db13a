/** Whether the pointer is on a scrollbar of the element that the event went to. */
export function isOnScrollbar({ clientX, clientY }: MouseEvent, target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false
  const { clientLeft, clientTop, clientWidth, clientHeight, offsetWidth, offsetHeight, ownerDocument } = target
  if (target === ownerDocument.documentElement) return clientX >= clientWidth || clientY >= clientHeight
  if (clientWidth === 0 && clientHeight === 0) return false
  const box = target.getBoundingClientRect()
  // The element may be shown larger or smaller than it is.
  const x = ((clientX - box.left) * offsetWidth) / box.width
  const y = ((clientY - box.top) * offsetHeight) / box.height
  const style = getComputedStyle(target)
  const isInsideBorders =
    x >= parseFloat(style.borderLeftWidth) &&
    y >= parseFloat(style.borderTopWidth) &&
    x <= offsetWidth - parseFloat(style.borderRightWidth) &&
    y <= offsetHeight - parseFloat(style.borderBottomWidth)
  const isOnContent = x >= clientLeft && y >= clientTop && x < clientLeft + clientWidth && y < clientTop + clientHeight
  return isInsideBorders && !isOnContent
}
