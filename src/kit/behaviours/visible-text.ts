import { isAriaHidden } from './modal-state.ts'

/** The text that the element shows; its `aria-label` when it shows none. */
export function visibleText(element: Element): string {
  return shownText(element).replace(/\s+/g, ' ').trim() || (element.getAttribute('aria-label') ?? '')
}

function shownText(element: Element): string {
  if (isAriaHidden(element)) return ''
  if (!element.firstElementChild) return element.textContent
  let text = ''
  for (const child of element.childNodes) {
    if (child instanceof Text) text += child.data
    else if (child instanceof Element && !child.hasAttribute('hidden')) text += shownText(child)
  }
  return text
}
