import { focusByKit } from '#kit/core/modality.ts'
import { isTopLayerSupported } from '#kit/core/page.ts'
import { focusedIn } from './return-focus.ts'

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

/** Hiding an element takes the focus from what it holds, even when it is shown again at once. */
export function keepFocus(document: Document, work: () => void) {
  const focused = focusedIn(document)
  work()
  if (focused && focusedIn(document) !== focused) focusByKit(focused)
}
