import { pageSingleton } from '#kit/core/input/page-singleton.ts'

/** How many popups hold each element, open or closed. */
const popupElements = pageSingleton('ui-sdk.popup-elements@1', () => new Map<Element, number>())

export function registerPopupElement(element: Element): () => void {
  popupElements.set(element, (popupElements.get(element) ?? 0) + 1)
  let isRegistered = true
  return () => {
    if (!isRegistered) return
    isRegistered = false
    const left = (popupElements.get(element) ?? 0) - 1
    if (left > 0) popupElements.set(element, left)
    else popupElements.delete(element)
  }
}

/** Whether the innermost popup element around the node, if there is any, is not one of the `open` ones. */
export function isInsidePopupElement(node: Node, open: readonly Element[] = []): boolean {
  for (let outer: Node | null = node; outer; outer = outer instanceof ShadowRoot ? outer.host : outer.parentNode) {
    if (outer instanceof Element && popupElements.has(outer)) return !open.includes(outer)
  }
  return false
}
