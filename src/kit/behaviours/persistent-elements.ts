import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { activeLayers, layerStack } from './layer-stack.ts'
import { holdShared, type SharedHolds } from './shared-hold.ts'

const watched: SharedHolds<Document> = new Map()

/** Keeps an element, such as the region of the toasts, usable above every layer, until the result is called. */
export function registerPersistentElement(element: HTMLElement): () => void {
  layerStack.persistent.add(element)
  const spared = activeLayers().map(layer => layer.keep?.(element))
  const release = holdShared(watched, element.ownerDocument, watchPopovers)
  return () => {
    layerStack.persistent.delete(element)
    spared.forEach(end => end?.())
    release()
  }
}

export const isInsidePersistent = (node: Node): boolean =>
  [...layerStack.persistent].some(element => containsComposed(element, node))

/** What opens last lies on top, so persistent popovers open again after a layer's. */
function watchPopovers(document: Document): () => void {
  const onToggle = (event: ToggleEvent) => {
    const { target, newState } = event
    if (newState !== 'open' || !(target instanceof HTMLElement) || isInsidePersistent(target)) return
    if (activeLayers().some(({ el }) => target.contains(el) || el.contains(target))) raisePersistent(document)
  }
  document.addEventListener('toggle', onToggle, true)
  return () => document.removeEventListener('toggle', onToggle, true)
}

function raisePersistent(document: Document) {
  const focused = deepActiveElement(document)
  for (const element of layerStack.persistent) {
    if (element.ownerDocument !== document || !element.matches(':popover-open')) continue
    element.hidePopover()
    element.showPopover()
  }
  if (focused instanceof HTMLElement && deepActiveElement(document) !== focused) focused.focus({ preventScroll: true })
}
