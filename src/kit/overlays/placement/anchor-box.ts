import type { Box } from './compute-placement.ts'

/** What a popup is placed at: an element, something that is measured like one, such as a caret, or a fixed box. */
export type Anchor = Element | MeasuredAnchor | PlainBox
export type MeasuredAnchor = { getBoundingClientRect(): Box }
type PlainBox = Pick<Box, 'x' | 'y'> & Partial<Box>

/** Nothing for an element that isn't shown. */
export function boxOfAnchor(anchor: Anchor): Box | undefined {
  if (anchor instanceof Element) return boxOfElement(anchor)
  if ('getBoundingClientRect' in anchor) return anchor.getBoundingClientRect()
  const { x, y, width = 0, height = 0 } = anchor
  return { x, y, width, height }
}

function boxOfElement(element: Element): Box | undefined {
  const [first] = element.getClientRects()
  if (first || getComputedStyle(element).display !== 'contents') return first
  const range = element.ownerDocument.createRange()
  range.selectNodeContents(element)
  return range.getClientRects().length > 0 ? range.getBoundingClientRect() : undefined
}

/** What the person sees of the page, also when they zoomed in with two fingers. */
export function viewportBox(): Box {
  if (visualViewport) {
    const { offsetLeft, offsetTop, width, height } = visualViewport
    return { x: offsetLeft, y: offsetTop, width, height }
  }
  const { clientWidth, clientHeight } = document.documentElement
  return { x: 0, y: 0, width: clientWidth, height: clientHeight }
}

/** The element that a popup names as its anchor by a selector, or gives; the fallback when it does neither. */
export function resolveAnchor(
  popup: Element,
  anchor: string | Element | null | undefined,
  fallback?: Element,
): Element | undefined {
  if (typeof anchor !== 'string') return anchor ?? fallback
  const root = popup.getRootNode()
  const own = root instanceof ShadowRoot ? root.querySelector(anchor) : null
  return own ?? popup.ownerDocument.querySelector(anchor) ?? undefined
}
