import { isFocusable, matchesFocusable } from './focusables.ts'

/** The container's tab stops in the order of Tab, also those in shadow roots and slots. */
export function tabStops(container: Element): HTMLElement[] {
  const stops: HTMLElement[] = []
  addInside(container, stops)
  return stops
}

function addInside(container: Element, stops: HTMLElement[]) {
  for (let inner = container.firstElementChild; inner; inner = inner.nextElementSibling) addStops(inner, stops)
}

function addStops(element: Element, stops: HTMLElement[]) {
  const { shadowRoot } = element
  if (element.hasAttribute('inert') || (shadowRoot && Number(element.getAttribute('tabindex')) < 0)) return
  if (matchesFocusable(element) && !shadowRoot?.delegatesFocus && isFocusable(element)) stops.push(element)
  const assigned = element instanceof HTMLSlotElement ? element.assignedElements() : []
  if (shadowRoot) stops.push(...scopeOrder([...shadowRoot.children]))
  else if (assigned.length > 0) stops.push(...scopeOrder(assigned))
  else addInside(element, stops)
}

/** Inside a scope, positive tab indexes come first. */
function scopeOrder(elements: readonly Element[]): HTMLElement[] {
  const stops: HTMLElement[] = []
  for (const element of elements) addStops(element, stops)
  const first = stops.filter(({ tabIndex }) => tabIndex > 0).toSorted((a, b) => a.tabIndex - b.tabIndex)
  return [...first, ...stops.filter(({ tabIndex }) => tabIndex <= 0)]
}
