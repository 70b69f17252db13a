import { isUsable } from '#kit/behaviours/focusables.ts'
import { lastClosedTarget } from '#kit/behaviours/layer-stack.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { afterNextFrame } from '#kit/core/state/later.ts'
import { type FocusHome, focusNeighbour, setFocusHome, surroundingsOf } from './focus-neighbour.ts'
import { isFocusLost } from './return-focus.ts'

/**
 * Gives the focus to what stands nearest when the element that has it goes away, until the result is called. A field
 * that is only disabled for a while gets it back.
 */
export function watchLostFocus(document: Document, home?: FocusHome): () => void {
  let cancel: (() => void) | undefined
  setFocusHome(home)
  const onFocusOut = ({ target, relatedTarget }: FocusEvent) => {
    if (relatedTarget || !(target instanceof HTMLElement)) return
    cancel?.()
    // The element that goes is still in its place now. Pages and popups that move the focus themselves come first.
    const surroundings = surroundingsOf(target)
    const wasDisabled = target.matches(':disabled')
    const opener = lastClosedTarget() // a menu that a press beside it closes gives the focus to nobody
    cancel = afterNextFrame(() => {
      const wasLeft = !wasDisabled && isUsable(target) // by a press beside it
      if (wasLeft || !isFocusLost(document)) return
      const settle = () => {
        const heir = [target, opener].find(element => element && isUsable(element)) ?? focusNeighbour(surroundings)
        if (heir) focusByKit(heir)
      }
      if (target.isConnected && target.matches(':disabled')) cancel = whenChanged(target, settle)
      else settle()
    })
  }
  document.addEventListener('focusout', onFocusOut)
  return () => {
    document.removeEventListener('focusout', onFocusOut)
    cancel?.()
    setFocusHome(undefined)
  }
}

/** Waits until a disabled element can be used again or has gone, unless something else gets the focus before. */
function whenChanged(element: HTMLElement, settle: () => void): () => void {
  const { ownerDocument: document } = element
  const end = () => {
    observer.disconnect()
    document.removeEventListener('focusin', end)
  }
  const observer = new MutationObserver(() => {
    if (element.isConnected && element.matches(':disabled')) return
    end()
    settle()
  })
  observer.observe(document, { subtree: true, childList: true, attributeFilter: ['disabled'] })
  document.addEventListener('focusin', end)
  return end
}
