import { inNextTask } from '#kit/core/state/later.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { isTopLayerSupported } from '#kit/core/input/page.ts'
import { focusedIn } from './focus/return-focus.ts'

/** Above what pages usually stack, where the browser has no top layer. */
const Z_INDEX = '2147483000'

/** Shows the element above everything that was shown before it. */
export function showInTopLayer(element: HTMLElement) {
  if (!isTopLayerSupported()) {
    element.style.zIndex ||= Z_INDEX
    return
  }
  element.setAttribute('popover', 'manual')
  if (element.isConnected && !element.matches(':popover-open')) element.showPopover()
}

export function hideFromTopLayer(element: HTMLElement) {
  if (isTopLayerSupported() && element.matches(':popover-open')) element.hidePopover()
}

const shown = new Map<HTMLElement, () => void>()
let moves: MutationObserver | undefined

/**
 * Calls the function when the browser has taken the element out of the top layer, with what had the focus inside. It does
 * that with all that a page moves in the document, such as the rows of a list that is sorted anew.
 */
export function watchTopLayer(element: HTMLElement, onHidden: (focused: HTMLElement | undefined) => void): () => void {
  if (!isTopLayerSupported()) return () => {}
  const { ownerDocument: document } = element
  let focused: HTMLElement | undefined
  const noteFocus = () => {
    focused = focusedIn(document)
  }
  shown.set(element, () => onHidden(focused))
  element.addEventListener('focusin', noteFocus)
  inNextTask(() => {
    if (!shown.has(element)) return
    moves ??= new MutationObserver(findHidden)
    moves.observe(document, { childList: true, subtree: true })
  })
  return () => {
    shown.delete(element)
    element.removeEventListener('focusin', noteFocus)
  }
}

function findHidden() {
  if (shown.size === 0) moves?.disconnect()
  for (const [element, onHidden] of shown) if (element.isConnected && !element.matches(':popover-open')) onHidden()
}

/** Hiding an element takes the focus from what it holds, even when it is shown again at once. */
export function keepFocus(document: Document, work: () => void, lost?: HTMLElement) {
  const focused = focusedIn(document) ?? lost
  work()
  if (focused && focusedIn(document) !== focused) focusByKit(focused)
}
