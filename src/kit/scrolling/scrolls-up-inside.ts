/** Whether something between the target and the scroller can still scroll up, and so takes the wheel or the key. */
export function scrollsUpInside(target: EventTarget | null, scroller: Element): boolean {
  let element = target instanceof Element ? target : null
  while (element && element !== scroller) {
    const isScrolled = element.scrollTop > 0 && element.scrollHeight > element.clientHeight
    if (isScrolled && /^(auto|scroll)$/.test(getComputedStyle(element).overflowY)) return true
    element = element.parentElement
  }
  return false
}
