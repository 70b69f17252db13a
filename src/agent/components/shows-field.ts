import type { ShownPart } from './shown-component.ts'

/** Whether the field lies in what the component shows now, and would go with that. */
export function showsField(parts: readonly ShownPart[], field: Element): boolean {
  // Some pages make the panels of their tabs themselves.
  const panels = [...document.querySelectorAll('[role="tabpanel"]')].filter(panel => panel.contains(field))
  const isBeside = (tab: Element) => panels.some(panel => !panel.contains(tab) && panel.parentElement?.contains(tab))
  return parts.some(({ slot, el }) => (slot === 'tab' ? isBeside(el) : slot === 'content' && el.contains(field)))
}
