import { tabStops } from '#kit/behaviours/tab-stops.ts'
import { sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { focusedIn } from '../popup/focus/return-focus.ts'
import { visibleItems } from './toast-items.ts'
import type { ToastContext } from './toast-state.ts'

/** Moves the focus into the region, on when a toast leaves, and back to where it came from. */
export function createToastFocus(context: ToastContext) {
  /** Where focus was before it came into the region. */
  let origin: HTMLElement | undefined
  let cameByShortcut = false

  const focus = (element: HTMLElement | undefined): boolean => {
    if (!element?.isConnected) return false
    const { ownerDocument: document } = element
    // The body has the focus when nothing else does, but can't take it.
    if (element === document.body) focusedIn(document)?.blur()
    else element.focus({ preventScroll: true })
    return true
  }
  /** The visible toasts and the one that leaves, as they stand in the document. */
  const rootsWith = (leaving: readonly HTMLElement[]) => {
    const visible = visibleItems(context.store.get().items)
    const roots = visible.flatMap(({ toast }) => context.element('root', toast.id) ?? [])
    return sortByDocumentOrder([...roots, ...leaving].map(el => ({ el }))).map(({ el }) => el)
  }

  return {
    noteFocus: (isInside: boolean, from?: HTMLElement) => {
      if (!isInside) cameByShortcut = false
      else if (from && !context.store.get().focused) origin = from
    },
    /** In, or back when it is already there; false when there is nowhere to go. */
    toggle: (): boolean => {
      const region = context.element('region')
      if (region && hasFocus(region)) {
        cameByShortcut = false
        return focus(origin)
      }
      const [first] = rootsWith([])
      if (!first) return false
      const focused = deepActiveElement(first.ownerDocument)
      const isFocused = focus(first)
      // Afterwards, since the focus event doesn't tell of an element in a shadow root.
      origin = focused instanceof HTMLElement ? focused : undefined
      cameByShortcut = true
      return isFocused
    },
    /** Who came by the shortcut leaves the region by Tab to where they were. */
    keydown: (event: KeyboardEvent) => {
      const region = context.element('region')
      if (!cameByShortcut || event.key !== 'Tab' || !region) return
      const last = tabStops(region).at(event.shiftKey ? 0 : -1)
      if (last === deepActiveElement(region.ownerDocument) && focus(origin)) event.preventDefault()
    },
    /** A toast that leaves hands the focus to the one that takes its place. */
    leave: (root: HTMLElement) => {
      if (!hasFocus(root)) return
      const roots = rootsWith([root])
      const others = roots.filter(other => other !== root)
      focus(others[Math.min(roots.indexOf(root), others.length - 1)] ?? origin)
    },
  }
}

const hasFocus = (element: HTMLElement) => containsComposed(element, deepActiveElement(element.ownerDocument))
