import { isFocusable, matchesFocusable } from './focusables.ts'

/** The container's tab stops in the order of Tab, also those in shadow roots and slots. */
export const tabStops = (container: Element): HTMLElement[] => [...container.children].flatMap(stopsOf)

function stopsOf(element: Element): HTMLElement[] {
  const { shadowRoot } = element
  if (element.hasAttribute('inert') || (shadowRoot && Number(element.getAttribute('tabindex')) < 0)) return []
  const isStop = matchesFocusable(element) && !shadowRoot?.delegatesFocus && isFocusable(element)
  const own = isStop ? [element] : []
  const assigned = element instanceof HTMLSlotElement ? element.assignedElements() : []
  if (shadowRoot) return [...own, ...scopeOrder([...shadowRoot.children])]
  if (assigned.length > 0) return [...own, ...scopeOrder(assigned)]
  return [...own, ...tabStops(element)]
}

/** Inside a scope, positive tab indexes come first. */
function scopeOrder(elements: readonly Element[]): HTMLElement[] {
  const stops = elements.flatMap(stopsOf)
  const first = stops.filter(({ tabIndex }) => tabIndex > 0).toSorted((a, b) => a.tabIndex - b.tabIndex)
  return [...first, ...stops.filter(({ tabIndex }) => tabIndex <= 0)]
}
