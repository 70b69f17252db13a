/** The active element, followed into shadow roots. */
export function deepActiveElement(document: Document): Element | null {
  let active = document.activeElement
  while (active?.shadowRoot?.activeElement) active = active.shadowRoot.activeElement
  return active
}

/** Whether the node lies inside the container, also across slots and shadow roots. */
export function containsComposed(container: Node, node: Node | null): boolean {
  for (let inner = node; inner; inner = composedParent(inner)) if (inner === container) return true
  return false
}

/** The nearest element that matches, from the node itself outwards, also across slots and shadow roots. */
export function closestComposed(node: Node | null, selector: string): Element | null {
  for (let inner = node; inner; inner = composedParent(inner)) {
    if (isElement(inner) && inner.matches(selector)) return inner
  }
  return null
}

// Elements of other windows are no instances of this one's classes.
const isElement = (node: Node): node is Element => node.nodeType === Node.ELEMENT_NODE
const isShadowRoot = (node: Node): node is ShadowRoot => 'host' in node && node.nodeType === Node.DOCUMENT_FRAGMENT_NODE

/** The node around it, also across slots and shadow roots. */
export const composedParent = (node: Node): Node | null =>
  ('assignedSlot' in node ? (node as Element).assignedSlot : null) ?? (isShadowRoot(node) ? node.host : node.parentNode)

export const isTextEntry = (element: Element | null): boolean =>
  element !== null && (element.matches('input, textarea, select') || (element as HTMLElement).isContentEditable)

export const isDisabledElement = (element: Element): boolean =>
  element.matches(':disabled') || element.getAttribute('aria-disabled') === 'true'

export const hasModifier = (event: KeyboardEvent | MouseEvent): boolean =>
  event.altKey || event.ctrlKey || event.metaKey || event.shiftKey

/** Whether following the link by this click leaves the page alone: a new tab, a download, another window. */
export function opensElsewhere(event: MouseEvent, element: Element): boolean {
  if (!element.matches('a[href]')) return false
  const target = element.getAttribute('target')
  return (
    hasModifier(event) || event.button !== 0 || element.hasAttribute('download') || (!!target && target !== '_self')
  )
}

export const isRtl = (element: Element): boolean => getComputedStyle(element).direction === 'rtl'

const platform = () => (typeof navigator === 'undefined' ? '' : navigator.platform)

export const isIOS = (): boolean =>
  /^iP(hone|ad|od)/.test(platform()) || (platform() === 'MacIntel' && navigator.maxTouchPoints > 1)

let android: boolean | undefined
export const isAndroid = (): boolean =>
  (android ??= typeof navigator !== 'undefined' && /android/i.test(navigator.userAgent))

let apple: boolean | undefined
export const isApple = (): boolean =>
  (apple ??= typeof navigator !== 'undefined' && /Mac|iPhone|iPad|iPod/.test(platform() || navigator.userAgent))

export const prefersReducedMotion = (): boolean =>
  typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches

/** Whether elements can be shown as popovers. */
export const isTopLayerSupported = (): boolean =>
  typeof HTMLElement !== 'undefined' && 'popover' in HTMLElement.prototype

/** Where a popup is rendered; nothing means in place. */
export function portalContainer(given: HTMLElement | null | undefined): HTMLElement | undefined {
  if (given) return given
  return typeof document === 'undefined' || isTopLayerSupported() ? undefined : document.body
}
