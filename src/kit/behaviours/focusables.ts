import { closestComposed } from '#kit/core/input/page.ts'

const FOCUSABLE =
  "a[href],area[href],button,input:not([type='hidden']),select,textarea,iframe,summary,audio[controls],video[controls]," +
  "[contenteditable]:not([contenteditable='false']),[tabindex]"

/** The elements that Tab can reach in the container, in document order. */
export const focusables = (container: ParentNode): HTMLElement[] => focusCandidates(container).filter(isFocusable)

export const matchesFocusable = (element: Element): element is HTMLElement =>
  element instanceof HTMLElement && element.matches(FOCUSABLE)

/** Whether the element is there, shown, and neither disabled nor inert. */
export const isUsable = (element: Element): boolean =>
  !element.matches(':disabled') &&
  !closestComposed(element, '[inert]') &&
  element.checkVisibility({ visibilityProperty: true })

export function isFocusable(element: Element): element is HTMLElement {
  if (!(element instanceof HTMLElement) || !takesTab(element) || !isUsable(element)) return false
  // Of a group of radio buttons, Tab reaches the checked one.
  const isChecked = element instanceof HTMLInputElement && element.checked
  return isChecked || !radioGroupOf(element).some(radio => radio.checked && isFocusable(radio))
}

/** Whether Tab stops at the element while it is shown and usable. Browsers give editable text no tab index for it. */
export const takesTab = (element: HTMLElement): boolean =>
  element.tabIndex >= 0 || (!element.hasAttribute('tabindex') && isEditingHost(element))

const isEditingHost = (element: HTMLElement) => element.isContentEditable && !element.parentElement?.isContentEditable

/** The radio buttons that the element is one of. */
export function radioGroupOf(element: Element): readonly HTMLInputElement[] {
  if (!isNamedRadio(element)) return []
  const root = element.getRootNode()
  if (!(root instanceof Document || root instanceof ShadowRoot)) return []
  const isOfGroup = ({ name, form }: HTMLInputElement) => name === element.name && form === element.form
  return [...root.querySelectorAll('input')].filter(isNamedRadio).filter(isOfGroup)
}

const isNamedRadio = (element: Element): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'radio' && element.name !== ''

/** The elements that a positive tab index puts before all others, in their order. */
export const positiveTabOrder = (list: readonly HTMLElement[], container: Element): HTMLElement[] =>
  list
    .filter(element => element.tabIndex > 0 && !isSlotted(element, container))
    .toSorted((a, b) => a.tabIndex - b.tabIndex)

function isSlotted(element: Element, container: Element): boolean {
  for (let node: Element | null = element; node && node !== container; node = node.parentElement) {
    if (node.assignedSlot) return true
  }
  return false
}

/** Where Tab goes from the element when the container doesn't count. */
export function nextFocusableAfter(element: Element, container: Element): HTMLElement | undefined {
  return focusCandidates(element.ownerDocument.body).find(
    other => follows(other, element) && !container.contains(other) && isFocusable(other),
  )
}

export const follows = (node: Node, other: Node): boolean =>
  (other.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0

/** What can be focused while it is shown and usable. */
export const focusCandidates = (container: ParentNode) => [...container.querySelectorAll<HTMLElement>(FOCUSABLE)]
