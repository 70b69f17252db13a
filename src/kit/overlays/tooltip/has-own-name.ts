import { visibleText } from '#kit/behaviours/visible-text.ts'

/** Whether the element has a name without its tooltip, whose id is given. */
export function hasOwnName(element: Element, tooltipId: string): boolean {
  const labelledBy = element.getAttribute('aria-labelledby')
  return (
    visibleText(element).trim() !== '' ||
    (labelledBy !== null && labelledBy !== tooltipId) ||
    !!element.getAttribute('title')?.trim() ||
    element.querySelector('img[alt]:not([alt=""])') !== null
  )
}
